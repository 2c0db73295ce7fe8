// Motifs of slot games.
import { box, circle, draw, ellipse, flat, gloss, line, mirror, polygon, smooth, star } from './enamel.mjs';

const dark = '#1A0A30', white = '#FFF9EC';

draw('slots/teapot', p => {
  p.wire('M94 58C124 46 126 96 96 94', 8, { contour: true });
  p.enamel(smooth([[38, 90], [18, 72], [8, 44, 1], [22, 40, 1], [32, 58], [46, 66]]), 'ruby', { shade: 10 });
  p.enamel(ellipse(66, 80, 40, 36), 'ruby', { over: gloss(44, 66, 6, 12) });
  p.enamel('M36 56C40 34 92 34 96 56Z', 'lemon', { shade: 9 });
  p.enamel(circle(66, 31, 9), 'gold', { round: true, wire: 3, shade: 5 });
  p.enamel(star(66, 84, 20, 10, 6, 6), 'ivory', { wire: 3, shade: 6, light: 3, inside: true });
});

draw('slots/mirror', p => {
  // Read from the right: shrink, shift, then turn. 64 times .92 plus 5 is 63.9, so the shift
  // brings the middle back after shrinking. Each part needs the same turn, or it would come loose
  // from the others.
  const turn = 'rotate(32 64 64) translate(5 5) scale(.92)';
  p.enamel(box(53, 88, 22, 42, 9), 'amethyst', { turn, shade: 8 });
  p.enamel(star(64, 48, 52, 45, 12, 8), 'amethyst', { turn });
  p.enamel(circle(64, 48, 33), 'lagoon', { turn, wire: 5, inside: true, over: line('M44 56L56 28M58 64L74 32', '#fff', 7, 0.55) });
  p.enamel(circle(64, 98, 7), 'ruby', { turn, round: true, wire: 2.5, shade: 4, light: 2, inside: true });
});

draw('slots/ladybird', p => {
  p.wire('M46 26C42 12 34 10 28 12M82 26C86 12 94 10 100 12', 5, { contour: true });
  p.enamel(circle(64, 40, 30), 'coal', { shade: 9 });
  // The lower edge of the dark cap rises to 46 in the middle; the wire laid next follows it at 45,
  // and the seam starts there. Move them together.
  p.enamel(circle(64, 74, 46), 'ruby', { round: true, under: flat('M10 20H118V56Q64 36 10 56Z', '#2A1C4C') + [[40, 70, 10], [88, 70, 10], [42, 98, 8], [86, 98, 8]].map(([x, y, r]) => flat(circle(x, y, r), '#2A0B3F')).join('') });
  p.wire('M64 45V119M22 54Q64 36 106 54', 4);
  // Pupils move an eighth of the way towards 64, so the eye at 48 has its pupil at 50 and the one
  // at 80 has it at 78. The glint stays 1 to the right in both.
  p.add([48, 80].map(x => flat(circle(x, 30, 8), white) + flat(circle(x + (64 - x) / 8, 31, 4.4), dark) + flat(circle(x + 1, 28.6, 1.6), '#fff')).join(''));
});

draw('slots/candle', p => {
  p.wire('M96 100C118 92 118 116 98 114', 6, { contour: true });
  p.enamel(smooth([[66, 6, 1], [82, 30], [64, 48], [46, 30], [58, 22]]), 'amber', { shade: 8, under: flat(smooth([[64, 22, 1], [72, 36], [64, 46], [56, 36]]), '#FFF4A6') });
  p.enamel(box(46, 48, 36, 54, 7), 'ivory', { shade: 11, over: flat('M46 48H82V62Q78 74 74 62Q68 84 62 64Q56 72 52 62Q48 70 46 62Z', '#fff', 0.8) });
  p.enamel(polygon([[14, 94], [108, 94], [96, 119], [26, 119]], 9), 'gold', { shade: 9 });
});

draw('slots/tankard', p => {
  p.wire('M88 52C122 46 122 102 88 98', 9, { contour: true });
  p.enamel(polygon([[18, 42], [94, 42], [90, 119], [22, 119]], 9), 'amber', { under: [38, 56, 74].map(x => flat(box(x - 4, 58, 8, 50, 4), '#FFE79A', 0.8)).join('') });
  p.enamel(smooth([[12, 44], [14, 26], [30, 22], [42, 10], [60, 18], [78, 12], [90, 24], [102, 34], [98, 50], [84, 52], [76, 66], [64, 54], [44, 54], [34, 62], [26, 52]]), 'ivory', { shade: 9 });
});

draw('slots/cupcake', p => {
  // The stripes follow the paper cup as it narrows: their lower middle lies at 0.75 of the
  // distance from 64, so 40 becomes 46, and their width goes from 10 to 8.
  p.enamel(polygon([[22, 74], [106, 74], [94, 119], [34, 119]], 6), 'amethyst', { under: [40, 64, 88].map(x => flat(`M${x - 5} 74H${x + 5}L${64 + (x - 64) * 0.75 + 4} 120H${64 + (x - 64) * 0.75 - 4}Z`, '#F4D9FF', 0.7)).join('') });
  p.enamel(smooth([[14, 72], [24, 58], [64, 52], [104, 58], [114, 72], [96, 84], [64, 80], [32, 84]]), 'rose', { shade: 9 });
  p.enamel(smooth([[28, 54], [38, 40], [64, 34], [90, 40], [100, 54], [84, 64], [44, 64]]), 'ivory', { shade: 8 });
  p.enamel(smooth([[42, 38], [64, 20], [86, 38], [64, 48]]), 'rose', { shade: 7 });
  p.enamel(circle(64, 19, 11), 'ruby', { round: true, wire: 3, shade: 6, over: gloss(60, 15, 2, 4) });
});

draw('slots/summit', p => {
  p.enamel(circle(96, 32, 22), 'lemon', { round: true, shade: 8 });
  // Both snow caps begin 6 units above their peak and run out past the slopes, so no bare tip is
  // left. The nearer mountain is drawn second and overlaps this one.
  p.enamel(polygon([[88, 46], [122, 114], [54, 114]], 7), 'sapphire', { under: flat('M88 40L106 78L96 72L88 82L78 72L68 80Z', white) });
  p.enamel(polygon([[50, 14], [104, 116], [6, 116]], 7), 'lagoon', { under: flat('M50 8L76 62L62 54L50 70L38 56L24 62Z', white) });
});

draw('slots/rocket', p => {
  // The flame is drawn down to 138; shrunk, shifted and turned, its tip comes to about 25, 115. A
  // part given without this turn would stand upright beside the rocket.
  const turn = 'rotate(38 64 64) translate(7 4) scale(.9)';
  p.enamel(smooth([[48, 98, 1], [80, 98, 1], [77, 118], [64, 138, 1], [51, 118]]), 'amber', { turn, shade: 7, under: flat(smooth([[56, 98], [72, 98], [64, 122, 1]]), '#FFF4A6') });
  p.enamel(smooth([[44, 66, 1], [22, 86], [22, 108, 1], [50, 96, 1]]), 'ruby', { turn, shade: 8 });
  p.enamel(smooth([[84, 66, 1], [106, 86], [106, 108, 1], [78, 96, 1]]), 'ruby', { turn, shade: 8 });
  // Only the right half of the hull is listed; mirror completes it. The hull comes after flame and
  // fins so that it covers their inner edges.
  p.enamel(smooth(mirror([[64, 0, 1], [84, 28], [88, 64], [78, 102, 1]])), 'ivory', { turn, under: flat('M30 0H98V26H30Z', '#E0284F') });
  p.enamel(circle(64, 50, 14), 'lagoon', { turn, round: true, wire: 4, shade: 6, inside: true });
});

draw('slots/rabbit', p => {
  for (const side of [1, -1]) {
    // Ear points are offsets from the middle line, so 22 gives 86 on one side and 42 on the other.
    // The corner flag has to be passed on; where a point has none it is undefined.
    const ear = points => smooth(points.map(([x, y, corner]) => [64 + side * x, y, corner]));
    p.enamel(ear([[10, 56], [8, 24], [22, 6], [36, 22], [32, 58]]), 'ivory', { shade: 10, under: flat(ear([[17, 54], [15, 28], [22, 17], [29, 30], [26, 54]]), '#F4709A', 0.75) });
  }
  p.enamel(ellipse(64, 82, 46, 38), 'ivory', { over: flat(circle(32, 92, 8), '#F4709A', 0.45) + flat(circle(96, 92, 8), '#F4709A', 0.45) });
  p.add(flat(ellipse(46, 76, 5.5, 7.5), dark), flat(ellipse(82, 76, 5.5, 7.5), dark), flat(circle(48, 73, 2), '#fff'), flat(circle(84, 73, 2), '#fff'),
    flat(polygon([[57, 85], [71, 85], [64, 93]], 3), '#E0284F'), line('M64 93V99M64 99Q56 106 50 100M64 99Q72 106 78 100', dark, 3.4));
});

draw('slots/palm', p => {
  p.enamel(ellipse(62, 110, 48, 10), 'lemon', { shade: 6 });
  p.enamel(smooth([[58, 46, 1], [72, 46, 1], [68, 80], [74, 112, 1], [50, 112, 1], [54, 80]]), 'cocoa', { shade: 8, over: line('M50 62H74M48 76H74M46 90H74M46 102H78', '#4A1E1C', 3, 0.6) });
  // The five leaves start between 44 and 46, at the top of the trunk, and are laid over it; the
  // nuts come last and hang in front of them.
  const leaf = (points, ink) => p.enamel(smooth(points), ink, { shade: 9 });
  leaf([[66, 44, 1], [92, 52], [112, 82, 1], [80, 66]], 'leaf');
  leaf([[62, 44, 1], [36, 52], [16, 82, 1], [48, 66]], 'leaf');
  leaf([[66, 44, 1], [94, 26], [121, 42, 1], [94, 50]], 'emerald');
  leaf([[62, 44, 1], [34, 26], [7, 42, 1], [34, 50]], 'emerald');
  leaf([[64, 46, 1], [56, 22], [78, 7, 1], [80, 30]], 'leaf');
  p.enamel(circle(56, 54, 8), 'amber', { round: true, wire: 3, shade: 5 });
  p.enamel(circle(73, 55, 8), 'amber', { round: true, wire: 3, shade: 5 });
});

draw('slots/anchor', p => {
  // The ring's inner circle runs against the outer one, sweep 0 after sweep 1, so it stays a hole
  // under SVG's default fill rule. With the same direction it would be filled.
  p.enamel('M64 6A17 17 0 1 1 64 40A17 17 0 1 1 64 6ZM64 17A6 6 0 1 0 64 29A6 6 0 1 0 64 17Z', 'gold', { shade: 8 });
  p.enamel(polygon([[56, 38], [72, 38], [72, 92], [88, 86], [98, 74], [88, 72], [112, 50], [119, 82], [110, 78], [96, 106], [64, 121], [32, 106], [18, 78], [9, 82], [16, 50], [40, 72], [30, 74], [40, 86], [56, 92]], 3), 'sapphire', { shade: 12 });
  p.enamel(box(32, 44, 64, 15, 7), 'gold', { shade: 7 });
});

draw('slots/orb', p => {
  p.enamel(polygon([[34, 92], [94, 92], [108, 119], [20, 119]], 7), 'cocoa', { shade: 10 });
  p.enamel(circle(64, 54, 46), 'amethyst', { round: true, under: flat(ellipse(76, 74, 34, 18), '#F4709A', 0.5) + flat(ellipse(44, 66, 22, 12), '#9AF4EC', 0.4), over: gloss(40, 30, 8, 15) });
  p.enamel(star(68, 56, 20, 8, 4, 2), 'ivory', { wire: 0, shade: 4, light: 0, inside: true });
  // The gold collar is last, from 90 to 102, over the seam between the ball, which ends at 100,
  // and the foot, which starts at 92.
  p.enamel(box(26, 90, 76, 12, 6), 'gold', { wire: 3, shade: 6, light: 3 });
});

draw('slots/rose', p => {
  p.enamel(smooth([[64, 92, 1], [96, 84], [120, 100, 1], [94, 116]]), 'leaf', { shade: 9 });
  p.enamel(smooth([[64, 92, 1], [32, 84], [8, 100, 1], [34, 116]]), 'leaf', { shade: 9 });
  // Petals are turned about 64, 56, the middle of the flower, by 36, 108, 180, 252 and 324
  // degrees, so one points straight down and none straight up. The ruby disc then covers their
  // inner ends.
  for (let i = 0; i < 5; i++)
    p.enamel(ellipse(64, 30, 28, 24), 'rose', { turn: `rotate(${i * 72 + 36} 64 56)`, shade: 10 });
  p.enamel(circle(64, 56, 30), 'ruby', { round: true, inside: true });
  p.wire('M64 56C58 50 68 42 76 50C84 62 66 74 54 66C42 54 54 36 70 36', 4);
});

draw('slots/starfish', p => {
  // Two dots are drawn on the upper arm and turned about 64, 68 in steps of 72 degrees. That is
  // the star's centre, so the two have to move together.
  const dots = [0, 72, 144, 216, 288].map(a => `<g transform="rotate(${a} 64 68)">${flat(circle(64, 34, 3.4), '#FFE2A8')}${flat(circle(64, 23, 2.6), '#FFE2A8')}</g>`).join('');
  p.enamel(star(64, 68, 62, 30, 5, 20), 'amber', { over: dots });
  p.add(flat(ellipse(54, 64, 4, 5.6), dark), flat(ellipse(74, 64, 4, 5.6), dark), flat(circle(55.4, 62, 1.5), '#fff'), flat(circle(75.4, 62, 1.5), '#fff'),
    line('M54 77Q64 86 74 77', dark, 3.4), flat(circle(45, 74, 4.5), '#E0284F', 0.45), flat(circle(83, 74, 4.5), '#E0284F', 0.45));
});

// Games of the flash event: what people do in a thunderstorm.
const bolt = (x, y, k) => [[18, -44], [-22, 6], [-3, 6], [-16, 46], [24, -8], [5, -8], [30, -44]].map(([a, b]) => [x + a * k, y + b * k]);

draw('slots/thunder-jar', p => {
  p.enamel(polygon([[40, 8], [88, 8], [90, 30], [38, 30]], 6), 'cocoa', { shade: 8 });
  p.enamel(smooth([[42, 30, 1], [86, 30, 1], [90, 40], [108, 56], [110, 100], [96, 119], [32, 119], [18, 100], [20, 56], [38, 40]]), 'lagoon', { shade: 12, under: flat(smooth([[18, 96], [40, 88], [64, 96], [88, 86], [112, 96], [112, 122, 1], [16, 122, 1]]), '#2B49BE', 0.55), over: gloss(34, 74, 5, 20, 8, 0.75) });
  p.enamel(polygon(bolt(63, 76, 0.8), 2), 'lemon', { shade: 6, wire: 3, inside: true });
  p.enamel(box(34, 28, 60, 11, 5), 'gold', { wire: 2.5, shade: 4, light: 3 });
});

draw('slots/kite', p => {
  p.wire('M62 84C72 94 48 100 58 110C66 118 82 116 92 108', 5, { contour: true });
  p.enamel(polygon([[82, 98], [95, 106], [110, 100], [108, 119], [95, 111], [80, 115]], 3), 'lemon', { wire: 3, shade: 4, light: 2 });
  // The body is ruby and three patches cover all but the upper left quarter. They meet at 62, 42,
  // where the spars cross and the gold knob sits, and they reach past the edges.
  p.enamel(polygon([[62, 6], [104, 42], [62, 88], [20, 42]], 5), 'ruby', { under: flat('M62 0V42H112L62 0Z', '#FFC872') + flat('M62 42H14L62 96Z', '#3B6DF0') + flat('M62 42H112L62 96Z', '#8F4DEA') });
  p.wire('M62 9V84M24 42H100', 4);
  p.enamel(circle(62, 42, 8), 'gold', { round: true, wire: 2, shade: 4, inside: true });
});

draw('slots/lighthouse', p => {
  // The beams come first; the lamp room drawn over them hides their inner tips at 56 and 72.
  p.add(flat(polygon([[72, 34], [126, 10], [126, 56]]), '#FFF4A6', 0.85), flat(polygon([[56, 34], [2, 10], [2, 56]]), '#FFF4A6', 0.85));
  p.enamel(smooth([[12, 119, 1], [20, 104], [42, 98], [86, 98], [108, 104], [116, 119, 1]]), 'emerald', { shade: 8 });
  p.enamel(polygon([[50, 46], [78, 46], [88, 108], [40, 108]], 4), 'ivory', { shade: 10, under: flat('M46 58H82L84 74H44Z', '#E0284F') + flat('M42 88H86L90 110H38Z', '#E0284F') });
  p.enamel(box(50, 25, 28, 20, 3), 'lemon', { shade: 5 });
  p.enamel(polygon([[64, 4], [84, 26], [44, 26]], 4), 'ruby', { shade: 7 });
  // The gallery covers the joint between lamp room and tower, at 45 and 46, and so has to be last.
  p.enamel(box(42, 42, 44, 8, 4), 'gold', { wire: 2.5, shade: 3, light: 3 });
});

draw('slots/umbrella', p => {
  p.wire('M64 60V104C64 122 88 122 88 106', 7, { contour: true });
  // Points at 70 are corners and those at 62 are rounded, which makes the scallops. The ribs drawn
  // next end at 37, 64 and 91, just above three of these corners.
  p.enamel(smooth([[64, 10], [100, 26], [118, 70, 1], [104, 62], [91, 70, 1], [78, 62], [64, 70, 1], [50, 62], [37, 70, 1], [24, 62], [10, 70, 1], [28, 26]]), 'sapphire', { under: flat('M64 6Q34 30 37 76Q50 56 64 76Z', '#F4709A') + flat('M64 6Q94 30 91 76Q106 54 124 76L104 20Z', '#F4709A'), over: gloss(32, 38, 5, 11, 34) });
  p.wire('M64 12Q36 34 37 68M64 12V68M64 12Q92 34 91 68', 3);
  p.enamel(circle(64, 10, 6), 'gold', { round: true, wire: 2, shade: 3 });
});
