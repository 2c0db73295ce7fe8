// Signs, rewards and the stones of the loyalty levels.
import { box, circle, draw, ellipse, flat, gloss, line, mirror, polygon, smooth, star } from './enamel.mjs';

const white = '#FFF9EC', dark = '#2A0B3F';
/**
 * Spokes leave the centre at equal angles, the first pointing right: for 64, 60, 26, 6 they stand
 * 60 degrees apart and the first ends at 90, 60. Each begins with its own M, so the tips are not
 * joined.
 */
const rayed = (x, y, r, count) => Array.from({ length: count }, (_, i) => i * 2 * Math.PI / count).map(a => `M${x} ${y}L${x + r * Math.cos(a)} ${y + r * Math.sin(a)}`).join('');

// Round signs: the shape tells the meaning, the colour only repeats it.
const sign = (name, ink, path, width = 12) => draw(`pieces/${name}`, p => {
  p.enamel(circle(64, 64, 54), ink, { round: true, over: gloss(40, 34, 8, 14) });
  // Dark goes first and 5 units wider, so at the default width of 12 it shows 2.5 units on either
  // side of the white and sets it off from the ink.
  p.add(line(path, dark, width + 5, 0.35), line(path, white, width));
});
sign('yes', 'emerald', 'M40 66L57 83L89 47');
sign('no', 'ruby', 'M45 45L83 83M83 45L45 83');
sign('up', 'emerald', 'M64 92V38M41 60L64 37L87 60');
sign('down', 'ruby', 'M64 36V90M41 68L64 91L87 68');
// The dot is a stub 0.1 units long; its size on the sign comes from the stroke's width and caps,
// not from the path.
sign('question', 'amethyst', 'M47 50C47 28 82 29 82 50C82 63 64 62 64 76M64 94V94.1');

draw('pieces/upgrade', p => {
  // y is the height of the tip; the lowest corners lie 68 below it. Tips at 10 and 48 leave 8
  // units between the two chevrons in the middle and 14 at the sides, so moving one tip changes
  // both gaps.
  const chevron = y => polygon([[64, y], [114, y + 44], [114, y + 68], [64, y + 30], [14, y + 68], [14, y + 44]], 5);
  p.enamel(chevron(48), 'emerald', { shade: 11 });
  p.enamel(chevron(10), 'leaf', { shade: 11 });
});

draw('pieces/bolt', p => p.enamel(polygon([[76, 8], [24, 70], [56, 70], [42, 120], [106, 50], [72, 50], [92, 8]], 5), 'lemon', { over: gloss(52, 50, 4, 13) }));

draw('pieces/ticket', p => {
  // The notches have a radius of 13 and ends 26 apart, from 51 to 77, which makes them exact half
  // circles. The sweep flag 0 turns them into the ticket; 1 would make them bulge out.
  const outline = 'M16 34H112Q118 34 118 40V51A13 13 0 0 0 118 77V88Q118 94 112 94H16Q10 94 10 88V77A13 13 0 0 0 10 51V40Q10 34 16 34Z';
  // The replace puts a dash pattern into the first self-closing tag that line returns, and would
  // change nothing if there were none. Dashes of 0.1 with gaps of 8 make rows of dots.
  p.enamel(outline, 'lemon', { turn: 'rotate(-14 64 64)', over: line('M36 40V88M92 40V88', '#9C5518', 3, 0.7).replace('/>', ' stroke-dasharray="0.1 8"/>') });
  // -104 is -90 less the 14 degrees by which the ticket is tilted, so change both together.
  p.enamel(star(64, 64, 20, 9, 5, 4, -104), 'ruby', { wire: 3, shade: 7, light: 3, inside: true });
});

draw('pieces/loyalty', p => {
  p.enamel(polygon([[34, 70], [60, 84], [46, 120], [36, 108], [20, 112]], 3), 'ruby', { shade: 9 });
  p.enamel(polygon([[94, 70], [68, 84], [82, 120], [92, 108], [108, 112]], 3), 'ruby', { shade: 9 });
  p.enamel(star(64, 52, 45, 38, 14, 3), 'amethyst', { round: true });
  p.enamel(polygon([[48, 38], [80, 38], [88, 49], [64, 76], [40, 49]], 2), 'lagoon', { wire: 3, shade: 8, light: 3, inside: true, under: flat('M40 49H88L64 76Z', '#0B5588', 0.35) + line('M40 49H88M54 38L56 49L64 76L72 49L74 38', '#D9FFFB', 2, 0.7) });
});

draw('pieces/premium', p => {
  p.enamel(polygon([[64, 8], [114, 36], [114, 92], [64, 120], [14, 92], [14, 36]], 10), 'amethyst', { over: gloss(34, 38, 6, 12) });
  p.enamel(polygon([[32, 50], [48, 62], [64, 38], [80, 62], [96, 50], [89, 88], [39, 88]], 4), 'lemon', { wire: 3, shade: 9, light: 3 });
});

draw('pieces/league', p => {
  // Transforms work from right to left: a leaf drawn around 0, 0 is turned on itself, moved to 46
  // units below the centre 64, 62 and then swung round that centre. Angle 0 would be the foot of
  // the wreath.
  const leaf = (angle, turn) => ({ turn: `rotate(${angle} 64 62) translate(64 108) rotate(${turn})` });
  // Side 1 gives negative angles and fills the right half, -1 the left; the leaf's own turn
  // changes sign too, which keeps the halves mirrored. The largest angle is 124, so the top stays
  // open.
  for (const side of [1, -1])
    for (const angle of [124, 90, 56, 22])
      p.enamel(smooth([[0, -21, 1], [12, 0], [0, 20, 1], [-12, 0]]), 'emerald', { wire: 3, shade: 7, light: 1, ...leaf(-side * angle, side * 58) });
  p.enamel(star(64, 62, 33, 16, 5, 6), 'lemon', { shade: 10 });
  p.enamel(polygon([[44, 108], [64, 101], [84, 108], [80, 119], [64, 113], [48, 119]], 3), 'ruby', { wire: 3, shade: 6, light: 2 });
});

draw('pieces/points', p => {
  p.enamel(polygon([[64, 9], [112, 36], [112, 92], [64, 119], [16, 92], [16, 36]], 12), 'sapphire', { over: gloss(36, 38, 6, 12) });
  p.enamel(star(64, 64, 34, 16, 5, 6), 'ivory', { wire: 3.5, shade: 9, light: 3, inside: true });
});

// Two sweets of different shape.
draw('pieces/match-orange', p => {
  // Both squares have their centre at 64, 64, the point they are turned about, so they stay
  // concentric as diamonds. Move a box and its turn has to move with it.
  p.enamel(box(20, 20, 88, 88, 24), 'amber', { turn: 'rotate(45 64 64)', over: gloss(38, 50, 7, 14, 0) });
  p.enamel(box(44, 44, 40, 40, 12), 'lemon', { turn: 'rotate(45 64 64)', wire: 3, shade: 8, light: 3, inside: true });
});
draw('pieces/match-blue', p => {
  p.enamel(smooth([[64, 7, 1], [100, 56], [104, 84], [64, 120], [24, 84], [28, 56]]), 'sapphire', { over: gloss(42, 66, 7, 15, 20) });
  p.enamel(smooth([[64, 48, 1], [82, 76], [64, 98], [46, 76]]), 'lagoon', { wire: 3, shade: 8, light: 3, inside: true });
});

// Gift boxes: the number of bands rises with their worth.
const present = (name, ink, band, ribbon, sign) => draw(`pieces/${name}`, p => {
  p.enamel(smooth([[64, 36, 1], [46, 10], [26, 14], [30, 32]]), ribbon, { shade: 8 });
  p.enamel(smooth([[64, 36, 1], [82, 10], [102, 14], [98, 32]]), ribbon, { shade: 8 });
  // Each number in band is the middle of a strip 14 wide, so 44 gives 37 to 51; an empty list
  // gives no strips. The lid repeats the same numbers, which keeps the strips in line.
  p.enamel(box(16, 56, 96, 62, 7), ink, { under: band.map(x => flat(box(x - 7, 56, 14, 62), '#FFD467')).join('') });
  p.enamel(box(9, 36, 110, 25, 6), ink, { shade: 9, under: band.map(x => flat(box(x - 7, 36, 14, 25), '#FFE79A')).join('') });
  // Here sign is the path handed in and hides the function sign from above. Only the mystery box
  // passes one; for the others it is undefined and the step is skipped.
  if (sign) p.add(line(sign, dark, 12, 0.4), line(sign, white, 8));
});
present('mystery', 'amethyst', [], 'lemon', 'M51 78C51 63 77 63 77 78C77 87 64 87 64 96M64 108V108.1');
present('box-1', 'leaf', [64], 'ruby');
present('box-2', 'sapphire', [44, 84], 'amber');
present('box-3', 'ruby', [34, 64, 94], 'lemon');

draw('pieces/jackpot', p => {
  for (const [x, y] of [[40, 36], [88, 36], [64, 26]]) p.enamel(circle(x, y, 17), 'lemon', { round: true, wire: 4, shade: 8 });
  p.enamel(smooth([[14, 50], [64, 56], [114, 50], [112, 92], [90, 119], [38, 119], [16, 92]]), 'plum', { over: gloss(32, 84, 5, 14, 12) });
  p.enamel(box(8, 42, 112, 17, 8), 'gold', { wire: 3, shade: 7, light: 3 });
  p.enamel(polygon([[40, 74], [53, 83], [64, 67], [75, 83], [88, 74], [83, 103], [45, 103]], 3), 'lemon', { wire: 3, shade: 7, light: 3, inside: true });
});

draw('pieces/safe', p => {
  p.enamel(box(24, 106, 20, 14, 3), 'coal', { shade: 5 });
  p.enamel(box(84, 106, 20, 14, 3), 'coal', { shade: 5 });
  p.enamel(box(10, 10, 108, 100, 12), 'silver');
  p.enamel(box(25, 25, 78, 70, 6), 'plum', { wire: 3, inside: true });
  // The spokes are laid before the hub, which covers their inner 16 units and leaves 10 of the 26
  // to be seen.
  p.wire(rayed(64, 60, 26, 6), 6);
  p.enamel(circle(64, 60, 16), 'lemon', { round: true, wire: 3, shade: 7, inside: true });
});

draw('pieces/video', p => {
  p.enamel(box(8, 24, 112, 80, 14), 'sapphire', { over: gloss(22, 46, 4, 11, 10) });
  p.enamel(polygon([[48, 40], [88, 64], [48, 88]], 6), 'ivory', { wire: 3, shade: 9, light: 3, inside: true });
});

draw('pieces/letter', p => {
  // Both creases end at 62, just above the flap's edge, which passes 63.8 there. The flap is drawn
  // next and tucks the ends away.
  p.enamel(box(8, 28, 112, 76, 8), 'ivory', { shade: 12, under: line('M10 102L50 62M118 102L78 62', '#B98B6E', 3, 0.8) });
  p.enamel(polygon([[10, 29], [118, 29], [64, 76]], 6), 'ivory', { shade: 9 });
  p.enamel(circle(64, 68, 16), 'ruby', { round: true, wire: 3.5, shade: 8, light: 3, inside: true });
  p.add(flat('M64 78C52 69 55 60 60 60C63 60 64 63 64 64C64 63 65 60 68 60C73 60 76 69 64 78Z', white));
});

// Loyalty levels: every stone has its own cut.
const facets = (path, opacity = 0.65) => line(path, '#FFFFFF', 2.4, opacity);
draw('pieces/stone-none', p => p.enamel(polygon([[64, 10], [108, 36], [108, 92], [64, 118], [20, 92], [20, 36]], 8), 'coal', { over: line('M44 64H84', '#D3C6E4', 9) }));
draw('pieces/quartz', p => {
  p.enamel(polygon([[30, 52], [44, 40], [58, 56], [58, 116], [24, 108]], 2), 'silver', { shade: 10, over: facets('M30 52L42 60L44 112M42 60L58 56') });
  p.enamel(polygon([[98, 60], [84, 48], [70, 62], [72, 116], [104, 108]], 2), 'silver', { shade: 10, over: facets('M98 60L86 66L88 112M86 66L70 62') });
  p.enamel(polygon([[64, 8], [84, 34], [80, 119], [48, 119], [44, 34]], 2), 'rose', { shade: 12, over: facets('M44 34L64 42L84 34M64 42V118') });
});
draw('pieces/amber', p => p.enamel(smooth([[64, 7, 1], [102, 62], [100, 96], [64, 120], [28, 96], [26, 62]]), 'amber', { round: true, over: gloss(42, 70, 8, 18, 16) + flat(smooth([[70, 84, 1], [84, 78], [92, 88], [80, 96]]), '#7A2A10', 0.55) }));
draw('pieces/opal', p => p.enamel(ellipse(64, 64, 54, 42), 'ivory', { round: true, under: flat(ellipse(84, 74, 24, 18), '#9AF4EC', 0.7) + flat(ellipse(52, 82, 24, 13), '#FFC2CB', 0.8) + flat(ellipse(70, 46, 22, 11), '#D9B2FF', 0.7), over: gloss(38, 44, 7, 14, 60, 0.9) }));
draw('pieces/jade', p => {
  p.enamel(circle(64, 64, 55), 'leaf', { round: true, over: gloss(34, 38, 6, 14) });
  p.enamel(circle(64, 64, 18), 'night', { wire: 5, inside: true });
});
// The outer ends of the facet lines are the six corners of the polygon, written out a second time.
// Move a corner and its line has to follow; the same holds for the emerald's eight.
draw('pieces/sapphire', p => p.enamel(polygon([[38, 14], [90, 14], [116, 64], [90, 114], [38, 114], [12, 64]], 4), 'sapphire', { over: facets('M38 14L50 38H78L90 14M12 64H34L50 38M34 64L50 90L38 114M50 90H78L90 114M78 90L94 64H116M94 64L78 38') }));
draw('pieces/ruby', p => p.enamel(smooth([[64, 34, 1], [84, 14], [110, 22], [114, 54], [64, 116, 1], [14, 54], [18, 22], [44, 14]]), 'ruby', { over: facets('M64 34L40 48L14 50M64 34L88 48L114 50M40 48H88L64 114L40 48') }));
draw('pieces/emerald', p => p.enamel(polygon([[44, 8], [84, 8], [104, 28], [104, 100], [84, 120], [44, 120], [24, 100], [24, 28]], 3), 'emerald', { over: facets('M24 28L43 42V86L24 100M44 8L50 32H78L84 8M104 28L85 42V86L104 100M44 120L50 96H78L84 120M43 42L50 32M78 32L85 42M85 86L78 96M50 96L43 86') }));

draw('pieces/chip-lagoon', p => {
  // Eight wedges, 45 degrees apart, each about 25 degrees wide. Their outer edge lies 62 from the
  // centre, past the disc's radius of 55, so no gap opens at the rim.
  const edge = Array.from({ length: 8 }, (_, i) => `<path d="M64 64L50 2H78Z" fill="#FCEBD2" transform="rotate(${i * 45} 64 64)"/>`).join('');
  p.enamel(circle(64, 64, 55), 'sapphire', { under: edge });
  p.enamel(circle(64, 64, 36), 'night', { round: true, wire: 4, inside: true });
  p.enamel(polygon([[64, 40], [84, 64], [64, 88], [44, 64]], 3), 'lemon', { wire: 3, shade: 8, light: 3, inside: true });
});
