// Morwen, the otter who shows new players round; pictures.xml in her folder joins and moves her parts.
import { box, circle, draw as drawPicture, ellipse, flat, gloss, line, mirror, polygon, smooth, star } from './enamel.mjs';

/**
 * One ink for the eyes, the nose and the mouths, so the separate pictures match.
 */
const dark = '#1A0A30';
// She is seen larger than an icon, so her lines are finer.
const draw = (name, paint) => drawPicture(`tutorialstory/images/character_view/morwen/${name}`, paint, { contour: 5 });

draw('tail', p => p.enamel(smooth([[72, 112], [94, 110], [108, 96], [112, 78, 1], [120, 88], [117, 108], [98, 121], [74, 122]]), 'cocoa', { shade: 9, wire: 1.7 }));

// Goes from back to front: the feet, the coat over them, then its seam and buttons, and the bow on
// top.
draw('body', p => {
  p.enamel(ellipse(51, 117, 12, 6.5), 'cocoa', { shade: 6, wire: 1.7 });
  p.enamel(ellipse(77, 117, 12, 6.5), 'cocoa', { shade: 6, wire: 1.7 });
  // The points handed to mirror have x at 64 or more; the first and the last stand on the centre
  // line itself.
  p.enamel(smooth(mirror([[64, 60], [79, 64], [86, 84], [85, 108], [64, 117]])), 'amethyst', {
    shade: 12, wire: 1.7,
    under: flat(polygon([[50, 56], [78, 56], [64, 94]]), '#FCEBD2') + flat(box(30, 104, 68, 16), '#8E4A2B'),
  });
  p.add(line('M64 95V104', '#431899', 2.4), flat(circle(69, 97, 2.2), '#FFD467'), flat(circle(69, 103, 2.2), '#FFD467'));
  p.enamel(polygon([[64, 72], [50, 64], [50, 80]], 3), 'ruby', { wire: 1.3, shade: 5, light: 2, inside: true });
  p.enamel(polygon([[64, 72], [78, 64], [78, 80]], 3), 'ruby', { wire: 1.3, shade: 5, light: 2, inside: true });
  // Covers the point at 64 72 where both halves of the bow meet.
  p.enamel(circle(64, 72, 4), 'gold', { wire: 0, shade: 3, light: 2, inside: true });
});

// Both arms hang from their shoulder at 44 72 and 84 72.
for (const [side, x] of [['left', 44], ['right', 84]]) {
  // Turns the lean of the arm outwards: the hand ends at 34 on the left and at 94 on the right.
  const out = side === 'left' ? -1 : 1;
  draw(`arm-${side}`, p => {
    // Only the lean is multiplied by out. The 6 on either side of the shoulder is not, so both
    // arms list their points in the same order.
    p.enamel(smooth([[x - 6, 69], [x + 6, 69], [x + 6 + out * 5, 86], [x + out * 10 + 7, 100], [x + out * 10, 108], [x + out * 10 - 7, 100], [x - 6 + out * 5, 86]]), 'cocoa', { wire: 1.7, shade: 8, light: 2 });
    p.add(line(`M${x + out * 10 - 2.5} 107V103M${x + out * 10 + 2.5} 107V103`, '#4A1E1C', 1.5, 0.8));
  });
}

draw('head', p => {
  // The ears come before the skull, which covers their lower parts. They stand 28 to each side of
  // the centre at 64.
  for (const x of [36, 92])
    p.enamel(circle(x, 24, 9), 'cocoa', { round: true, wire: 1.7, shade: 5, over: flat(circle(x, 25, 4), '#F4709A', 0.6) });
  p.enamel(smooth(mirror([[64, 10], [88, 16], [97, 36], [92, 54], [64, 65]])), 'cocoa', { wire: 1.7, over: gloss(44, 20, 4, 9, 55, 0.45) });
  p.enamel(smooth(mirror([[64, 41], [78, 41], [87, 50], [78, 60], [64, 62]])), 'ivory', { wire: 0, shade: 6, light: 2, inside: true });
  // The nose must follow the muzzle and the glint must follow the nose, or each would be hidden.
  p.add(line('M46 50L30 47M46 53L31 55M82 50L98 47M82 53L97 55', '#FFE9D2', 1.6, 0.85), flat(ellipse(64, 43.5, 6.5, 4.4), dark), flat(ellipse(62.5, 42.2, 2, 1.2), '#fff', 0.7),
    flat(circle(40, 48, 4.6), '#F4709A', 0.5), flat(circle(88, 48, 4.6), '#F4709A', 0.5));
  p.enamel(star(88, 17, 9.5, 6.5, 5, 4), 'rose', { wire: 1.3, shade: 4, light: 2 });
  p.enamel(circle(88, 17, 3.6), 'ivory', { round: true, wire: 1, shade: 2, light: 1, inside: true });
});

/**
 * Adds flat parts without enamel. Eyes and mouths are pictures of their own but use the head's
 * coordinates, so they fit only when laid on it at the same origin and scale.
 */
const plain = (name, ...details) => draw(name, p => p.add(...details));
// Both glints are shifted by the same amounts and not mirrored, so the light falls on both eyes
// from one side.
plain('eyes', ...[50, 78].flatMap(x => [flat(ellipse(x, 35, 4.8, 6.2), dark), flat(circle(x + 1.7, 32.6, 1.9), '#fff'), flat(circle(x - 1.4, 37.6, 0.9), '#fff')]));
// The arcs are centred on 50 and 78 like the open eyes, so one can replace the other without a
// jump.
plain('eyes-closed', line('M45 36Q50 30 55 36M73 36Q78 30 83 36', dark, 3));
plain('smile', line('M64 47V50M64 50Q59 55 54 51M64 50Q69 55 74 51', dark, 2.4));
// Begins with the same short stroke under the nose as the smile.
plain('laugh', line('M64 47V50', dark, 2.4), flat(smooth([[55, 50, 1], [64, 51], [73, 50, 1], [69, 58], [64, 60], [59, 58]]), '#5A0A2C'), flat(ellipse(64, 57.5, 4, 2.2), '#F4709A'));
