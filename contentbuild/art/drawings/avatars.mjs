// Faces that players choose as their avatar; the fox, the owl, the cat and the rabbit are slot motifs too.
import { circle, draw, ellipse, flat, gloss, line, polygon, smooth, star } from './enamel.mjs';

/**
 * The same colour as the contour in enamel.mjs, so eyes, noses and mouths look like part of the
 * outline.
 */
const dark = '#1A0A30';
/**
 * Both highlights sit 2 to the right of their eye, not mirrored, so the light comes from one side.
 * eyes(64, 24) puts the eyes at 88 and 40.
 */
const eyes = (y, apart, r = 6) => [1, -1].map(side => flat(ellipse(64 + side * apart, y, r, r * 1.3), dark) + flat(circle(64 + side * apart + 2, y - 3, r * 0.36), '#fff')).join('');
const mouth = y => line(`M64 ${y}V${y + 6}M64 ${y + 6}Q56 ${y + 13} 50 ${y + 7}M64 ${y + 6}Q72 ${y + 13} 78 ${y + 7}`, dark, 3.6);

/**
 * Painting order is the order of the calls: ears, then the head over their lower part, then muzzle
 * and face. The patches go in as "under", which clips them to the head and keeps shade and gloss
 * above them.
 */
const bear = (name, fur, ear, muzzle, patches = '') => draw(`avatars/${name}`, p => {
  for (const x of [28, 100])
    p.enamel(circle(x, 32, 20), ear, { round: true, shade: 8, over: flat(circle(x, 34, 9), '#F4709A', 0.5) });
  p.enamel(ellipse(64, 70, 52, 48), fur, { under: patches, over: gloss(34, 44, 5, 12, 50, 0.5) });
  p.enamel(ellipse(64, 88, 24, 18), muzzle, { wire: 0, shade: 6, light: 3, inside: true });
  p.add(eyes(64, 24), flat(ellipse(64, 80, 9, 6), dark), mouth(84));
});
bear('bear', 'cocoa', 'cocoa', 'ivory');
// The patches are centred on 40 and 88, where eyes(64, 24) puts the eyes; whoever moves one must
// move the other.
bear('panda', 'ivory', 'coal', 'ivory', flat(ellipse(40, 66, 14, 18), '#2A1C4C') + flat(ellipse(88, 66, 14, 18), '#2A1C4C'));

draw('avatars/lion', p => {
  // The mane comes first and shows all round, because the face reaches 4 + 37 = 41 from its centre
  // and the notches lie at 46.
  p.enamel(star(64, 64, 57, 46, 14, 10), 'amber');
  p.enamel(circle(64, 68, 37), 'lemon', { over: gloss(44, 48, 4, 9, 50, 0.5) });
  p.add(eyes(62, 17, 5), flat(polygon([[54, 74], [74, 74], [64, 85]], 4), '#8E2A1C'), mouth(85));
});

draw('avatars/frog', p => {
  for (const x of [34, 94])
    p.enamel(circle(x, 34, 22), 'leaf', { round: true, shade: 8 });
  p.enamel(ellipse(64, 74, 55, 43), 'leaf', { over: flat(circle(28, 82, 8), '#F4709A', 0.5) + flat(circle(100, 82, 8), '#F4709A', 0.5) });
  // The whites reach down to 47, where the head already covers the bumps, so they must follow the
  // head.
  for (const x of [34, 94])
    p.add(flat(circle(x, 34, 13), '#fff'), flat(circle(x + 1, 35, 7), dark), flat(circle(x + 4, 32, 2.6), '#fff'));
  p.add(line('M36 82Q64 106 92 82', dark, 4.4), flat(circle(58, 66, 2), '#0F4A2A'), flat(circle(70, 66, 2), '#0F4A2A'));
});

draw('avatars/penguin', p => {
  p.enamel(ellipse(64, 64, 52, 56), 'night', { over: gloss(34, 34, 5, 13, 40, 0.4) });
  p.enamel(smooth([[64, 42, 1], [84, 30], [102, 50], [98, 86], [64, 112], [30, 86], [26, 50], [44, 30]]), 'ivory', { wire: 0, shade: 9, inside: true });
  p.add(eyes(60, 18));
  p.enamel(polygon([[48, 74], [80, 74], [64, 94]], 6), 'amber', { wire: 3, shade: 6, light: 3, inside: true });
});

// Stands for everybody whose picture is not there.
draw('frames/nobody', p => {
  p.enamel('M12 128C12 92 34 80 64 80C94 80 116 92 116 128Z', 'amethyst', { shade: 10 });
  p.enamel(circle(64, 46, 28), 'ivory', { round: true, shade: 10, over: gloss(52, 34, 4, 9) });
});
