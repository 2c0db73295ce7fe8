// The tomb of the daily bonus calendar: a wall with a door for each day, chambers behind it, pillars that pass close to the eye, and a treasure.
import { box, circle, draw as drawPicture, ellipse, flat, gloss, line, polygon, smooth } from './enamel.mjs';
import { motif } from './motif.mjs';
import { clip, fill, gold, light, linear, rim, room, shape, stroke, top, world } from './worlds.mjs';

const dark = '#1A0A30', at = 'dailybonuscalendaregypt/', width = 1280, height = 860;
/**
 * Puts the folder before the name and takes a contour of 5 instead of the usual 10, as these
 * pictures carry finer parts; the flame passes 0 and has none.
 */
const draw = (name, paint, contour = 5) => drawPicture(at + name, paint, { contour });

// Everything is placed on the window: 0 to 1280 and 0 to 720. The doorway is 360 wide and 410 high.
const left = 460, right = 820, lintel = 150, ground = 560;
/**
 * Runs from the lower left corner up, across and down the right side, with upper corners rounded
 * by 26. The wall's hole and the frame both use it, so they stay aligned.
 */
const doorway = `M${left} ${ground}V${lintel + 26}Q${left} ${lintel} ${left + 26} ${lintel}H${right - 26}Q${right} ${lintel} ${right} ${lintel + 26}V${ground}Z`;
/**
 * The wall and the doorway in one path. Both run the same way round, so only the evenodd rule
 * leaves the doorway open; each use as fill or clip has to name that rule.
 */
const solid = `M0 ${top}H${width}V${ground}H0Z${doorway}`;
/**
 * Moves the body up by y, so that it can be written in window coordinates although the picture
 * begins at y. A chamber with y = 60 and h = 560 shows 60 to 620.
 */
const place = (address, defs, body, w = width, h = height, y = top) => world(at + address, defs, `<g transform="translate(0 ${-y})">${body}</g>`, w, h);

// Signs as they are carved into stone: water, sun, eye, reed, bird, knot.
const signs = [
  'M-12 -5L-6 3L0 -5L6 3L12 -5M-12 5L-6 13L0 5L6 13L12 5', 'M-9 0A9 9 0 1 0 9 0A9 9 0 1 0 -9 0M-3 0A3 3 0 1 0 3 0A3 3 0 1 0 -3 0', 'M-14 0Q0 -13 14 0Q0 8 -14 0M-3 -1A3 3 0 1 0 3 -1A3 3 0 1 0 -3 -1M-2 5L-6 14M4 4Q8 12 14 9',
  'M0 14V-12M0 -12Q9 -8 6 2Q3 6 0 4', 'M-12 -8Q-4 -14 0 -6Q10 -6 13 6L2 4L4 13M-2 4L-4 13M-12 -8L-16 -6', 'M0 14V-1M-8 4H8M0 -1Q-8 -6 -5 -12Q0 -17 5 -12Q8 -6 0 -1',
];
/**
 * The pale copy lies 1.4 lower and is painted first, so it peeks out below the dark line like a
 * lit edge of a groove. The remainder lets callers count on past the last sign: 4 to 9 gives 4, 5,
 * 0, 1, 2, 3.
 */
const carve = (x, y, sign, scale = 1) => `<g transform="translate(${x} ${y}) scale(${scale})" fill="none" stroke-linecap="round" stroke-linejoin="round"><path d="${signs[sign % 6]}" transform="translate(0 1.4)" stroke="#FFE9B0" stroke-width="2.2" opacity=".5"/><path d="${signs[sign % 6]}" stroke="#6E3410" stroke-width="2.4" opacity=".75"/></g>`;
/**
 * Odd rows shift left by half a step, and the extra brick fills the gap this leaves on the right:
 * with 1280 and 128 they run from -64 to 1344. Bricks may thus jut out, so callers clip them. Tint
 * and opacity (0.05 to 0.14) come from row and index, so each run gives the same wall.
 */
const bricks = (x, y, w, h, step, tall) => Array.from({ length: Math.ceil(h / tall) }, (_, row) => Array.from({ length: Math.ceil(w / step) + 1 }, (_, i) => `<rect x="${x + (i - (row % 2) / 2) * step + 2}" y="${y + row * tall + 2}" width="${step - 4}" height="${tall - 4}" rx="5" fill="${(i * 3 + row * 5) % 7 < 3 ? '#FFE0A0' : '#7A3C14'}" opacity="${0.05 + (i * 7 + row * 3) % 4 * 0.03}"/>`).join('')).join('');

// A pillar with its bands; near ones are wider.
const pillar = (x, w, from, to, id) => `<rect x="${x - w / 2 - 5}" y="${from}" width="${w + 10}" height="${to - from}" fill="${dark}"/><rect x="${x - w / 2}" y="${from}" width="${w}" height="${to - from}" fill="url(#${id})"/>`
  + [0.16, 0.5, 0.84].map(part => { const y = from + (to - from) * part; return `<rect x="${x - w / 2 - 6}" y="${y}" width="${w + 12}" height="26" rx="6" fill="${dark}"/><rect x="${x - w / 2 - 3}" y="${y + 3}" width="${w + 6}" height="20" rx="4" fill="#0E7F9F"/><path d="M${x - w / 2} ${y + 13}H${x + w / 2}" stroke="#FFD467" stroke-width="5" stroke-dasharray="9 7"/>`; }).join('')
  + `<path d="M${x - w / 2 - 22} ${from}H${x + w / 2 + 22}Q${x + w / 2 + 10} ${from + 44} ${x + w / 2} ${from + 62}H${x - w / 2}Q${x - w / 2 - 10} ${from + 44} ${x - w / 2 - 22} ${from}Z" fill="url(#gold)" stroke="${dark}" stroke-width="5"/>` + [-0.3, 0, 0.3].map(part => line(`M${x + part * w} ${from + 58}Q${x + part * w * 1.4} ${from + 30} ${x + part * w * 1.7} ${from + 8}`, '#7A3A10', 3, 0.6)).join('');

/**
 * The column gradients span the pillars exactly: 252 - 42 = 210 to 252 + 42 = 294, and 986 to 1070
 * round 1028. Hence each pillar has its own, and moving a pillar means moving its gradient.
 */
const stone = linear('stone', [[0, '#8E4A22'], [0.3, '#D9893C'], [0.62, '#C06E2C'], [1, '#6E3212']], 0, top, 0, ground) + linear('column', [[0, '#7A3A16'], [0.3, '#F2BE6A'], [0.55, '#D08A3C'], [1, '#5E2810']], 210, 0, 294, 0) + linear('column2', [[0, '#7A3A16'], [0.3, '#F2BE6A'], [0.55, '#D08A3C'], [1, '#5E2810']], 986, 0, 1070, 0) + linear('floor', [[0, '#A85E28'], [0.25, '#6E3616'], [1, '#2A1020']], 0, ground, 0, 790);
// Painted from back to front. Bricks and lamp light are clipped to the solid wall, so the doorway
// stays clear. The frame is three strokes on one line, 34, 26 and 6 wide, each leaving a border of
// the one before, so their order matters. The floor lines lie at 574, 599, 642, 703 and 782;
// growing gaps and widths make the floor come nearer. The dark fade from the top goes last, over
// everything.
place('wall', stone + gold() + light('left', '#FFC46A', 0.7, 252, 300, 330, 300) + light('right', '#FFC46A', 0.7, 1028, 300, 330, 300) + linear('night', [[0, '#1A0A30', 0.75], [1, '#1A0A30', 0]], 0, top, 0, 140) + `<clipPath id="solid"><path clip-rule="evenodd" d="${solid}"/></clipPath>`,
  `<path d="${solid}" fill="url(#stone)" fill-rule="evenodd"/><g clip-path="url(#solid)">${bricks(0, top, width, ground - top, 128, 63)}</g>`
  + [[110, 0], [376, 3], [904, 1], [1170, 4]].map(([x, first]) => Array.from({ length: 6 }, (_, i) => carve(x, 190 + i * 60, first + i, 1.5)).join('')).join('')
  + `<g clip-path="url(#solid)">${fill('left', 0, top, 640, ground - top)}${fill('right', 640, top, 640, ground - top)}</g>`
  + pillar(252, 84, 60, ground, 'column') + pillar(1028, 84, 60, ground, 'column2')
  + stroke(doorway, dark, 34) + stroke(doorway, '#0E7F9F', 26) + stroke(doorway, '#FFD467', 6, 'stroke-dasharray="2 17"') + rim(doorway, 4) + `<path d="M${left - 40} ${lintel - 64}H${right + 40}L${right + 20} ${lintel - 8}H${left - 20}Z" fill="url(#gold)" stroke="${dark}" stroke-width="6"/>`
  + `<rect y="${ground}" width="${width}" height="230" fill="url(#floor)"/>` + Array.from({ length: 5 }, (_, row) => `<path d="M0 ${ground + 14 + row * row * 9 + row * 16}H${width}" stroke="#2A1020" stroke-width="${2 + row}" opacity=".4"/>`).join('') + `<rect y="${ground - 4}" width="${width}" height="7" fill="${dark}"/><rect y="${ground - 2}" width="${width}" height="3" fill="#D89A3C"/>` + fill('night', 0, top, width, 210));

// One leaf of the door with half a sun; the other one is its mirror image.
{
  // Two leaves make 368 by 414 for a doorway of 360 by 410, so no gap shows at its edges.
  const w = 184, h = 414;
  const leaf = `M0 0H${w}V${h}H0Z`;
  // The sun is centred on the right edge and the clip keeps its left half, which the mirrored leaf
  // completes. The nine rays turn from straight down through left to straight up; they run from 52
  // to 84, between the inner disc of 42 and the blue one of 92.
  world(at + 'door', linear('slab', [[0, '#E8A85A'], [0.5, '#B8702E'], [1, '#6E3616']], 0, 0, w, h) + gold('gold', 0, 0, w, h) + clip('leaf', leaf),
    shape(leaf, 'slab') + `<g clip-path="url(#leaf)">${bricks(0, 0, w, h, 92, 52)}` + [118, 92].map((r, i) => `<circle cx="${w}" cy="150" r="${r}" fill="${i ? '#0E7F9F' : 'url(#gold)'}" stroke="${dark}" stroke-width="5"/>`).join('') + Array.from({ length: 9 }, (_, i) => { const a = Math.PI * (0.5 + i / 8); return line(`M${w + 52 * Math.cos(a)} ${150 + 52 * Math.sin(a)}L${w + 84 * Math.cos(a)} ${150 + 84 * Math.sin(a)}`, '#FFD467', 7); }).join('')
    + `<circle cx="${w}" cy="150" r="42" fill="url(#gold)" stroke="${dark}" stroke-width="5"/>` + Array.from({ length: 4 }, (_, i) => carve(34 + i * 38, 318, i + 1, 1.1) + carve(34 + i * 38, 370, i + 3, 1.1)).join('') + '</g>' + stroke(`M6 6H${w - 3}V${h - 6}H6Z`, 'gold', 5), w, h);
}

// Three chambers, as they are seen through the doorway.
const chamber = (name, back, lamp, goods) => place(`images/calendar/parallax/${name}`, linear('back', back, 0, 60, 0, 470) + linear('floor', [[0, back[1][1]], [1, back[2][1]]], 0, 470, 0, 620) + gold() + light('lamp', lamp, 1, 380, 290, 330, 260) + linear('column', [[0, back[2][1]], [0.35, '#FFD98A'], [1, back[2][1]]], 90, 0, 150, 0) + linear('column2', [[0, back[2][1]], [0.35, '#FFD98A'], [1, back[2][1]]], 610, 0, 670, 0),
  fill('back', 0, 60, 760, 420) + fill('lamp', 0, 60, 760, 420) + pillar(120, 60, 80, 476, 'column') + pillar(640, 60, 80, 476, 'column2') + `<rect y="470" width="760" height="150" fill="url(#floor)"/><rect y="468" width="760" height="4" fill="url(#gold)"/>` + goods.map(([of, x, y, size, options]) => motif(of, x, y, size, options)).join(''), 760, 560, 60);
// The back needs three stops: the second and third colours return in the floor, and the third on
// the edges of the columns. Goods are painted in list order, so later ones stand in front.
chamber('gold', [[0, '#8A3A1A'], [0.5, '#E08A2E'], [1, '#6E2A12']], '#FFF0B0', [['pieces/pile-4', 215, 440, 130], ['pieces/pile-3', 545, 446, 116], ['pieces/coins', 300, 486, 70]]);
chamber('garden', [[0, '#0E5A5A'], [0.5, '#27A585'], [1, '#0C4A3A']], '#F0FFC0', [['slots/palm', 205, 380, 210], ['slots/palm', 560, 386, 190, { flip: true }], ['slots/lotus', 270, 490, 80], ['slots/lotus', 500, 494, 70]]);
// The pair stands 175 to either side of 380, the middle of the chamber and of its lamp.
chamber('stars', [[0, '#141A5E'], [0.5, '#4A3AB8'], [1, '#1E1050']], '#C0D8FF', [['slots/cat', 205, 416, 130], ['slots/cat', 555, 416, 130, { flip: true }], ['pieces/gem', 300, 492, 56], ['pieces/ruby', 470, 494, 52]]);

// A pillar that passes right before the eye.
place('front', linear('near', [[0, '#0E0518', 0], [0.25, '#1A0A20', 0.95], [0.5, '#3A1A1E', 0.95], [0.8, '#140818', 0.95], [1, '#0E0518', 0]], 0, 0, 300, 0), fill('near', 0, top, 300, height), 300, height);

// A flame for the torches, and the treasures in their parts.
draw('parts/flame', p => p.add(flat(smooth([[64, 4, 1], [88, 46], [98, 82], [64, 122], [30, 82], [44, 50], [54, 62]]), '#FB8A2C'), flat(smooth([[64, 40, 1], [80, 74], [82, 94], [64, 116], [46, 94], [52, 74]]), '#FFE27A')), 0);
// The treasure parts share one grid and fit without being moved: the band here spans 10 to 118 at
// 68 to 78, and the lid ends at 72 with the same width.
draw('treasure/base', p => {
  p.enamel(polygon([[14, 74], [114, 74], [106, 122], [22, 122]], 5), 'gold', { wire: 3.4, shade: 12 });
  // The remainder is 14 for 54 and 94 and 34 for the other two, so the stones alternate, ruby
  // first.
  for (const x of [34, 54, 74, 94]) p.enamel(ellipse(x, 98, 6, 14), x % 40 === 14 ? 'lagoon' : 'ruby', { wire: 1.6, shade: 4, light: 2, inside: true });
  p.enamel(box(10, 68, 108, 10, 4), 'sapphire', { wire: 2.4, shade: 4 });
});
draw('treasure/lid', p => {
  // Both ends are corners, so the closing side between them is a straight line.
  p.enamel(smooth([[10, 72, 1], [16, 40], [40, 24], [64, 18], [88, 24], [112, 40], [118, 72, 1]]), 'gold', { wire: 3.4, shade: 12, over: gloss(34, 38, 5, 12, 50) });
  p.enamel(circle(64, 46, 17), 'sapphire', { round: true, wire: 2.4, shade: 5, inside: true }); p.enamel(circle(64, 46, 8), 'ruby', { round: true, wire: 1.6, shade: 3, light: 2, inside: true });
  for (const x of [28, 100]) p.enamel(ellipse(x, 54, 6, 11), 'lagoon', { wire: 1.6, shade: 4, light: 2, inside: true });
});
draw('treasure/urn', p => {
  // The bands are given as "over", so the clip trims their ends to the belly and the gold wire
  // runs on top of them.
  p.enamel(smooth([[42, 44, 1], [86, 44, 1], [106, 70], [98, 104], [80, 122, 1], [48, 122, 1], [30, 104], [22, 70]]), 'lagoon', { round: true, wire: 3.4, shade: 14, over: line('M26 78Q64 92 102 78M30 98Q64 110 98 98', '#FFD467', 4) + gloss(38, 70, 4, 12, 20) });
  // Covers the open neck, being 56 wide over a neck of 44.
  p.enamel(box(36, 38, 56, 9, 4), 'gold', { wire: 2.4, shade: 4 });
});
// Ends at 40, just below the upper edge of the urn's rim at 38, so the two close without a gap.
draw('treasure/cover', p => { p.enamel(smooth([[40, 40, 1], [42, 22], [50, 10], [64, 6], [78, 10], [86, 22], [88, 40, 1]]), 'gold', { wire: 3, shade: 9 }); p.add(flat(circle(56, 24, 3), dark), flat(circle(72, 24, 3), dark), line('M58 33Q64 36 70 33', dark, 2)); });

// The desert at night, before the gate: raffle and workshop stand in it.
{
  const wide = 1680, horizon = 530;
  // The ridge meets the ground right of the middle, which makes the lit side the wider one.
  // pyramid(360, 560, 290, 'near') has its top at 240, its feet at 80 and 640 and the ridge foot
  // at 438.4. Courses are drawn on the lit side only.
  const pyramid = (x, w, h, id) => { const y = horizon - h, edge = x + w * 0.14; return shape(`M${x - w / 2} ${horizon}L${x} ${y}L${edge} ${horizon}Z`, id + 'Light') + shape(`M${edge} ${horizon}L${x} ${y}L${x + w / 2} ${horizon}Z`, id + 'Dark')
    + Array.from({ length: 7 }, (_, row) => { const part = (row + 1) / 8; return line(`M${x - w / 2 * part} ${y + h * part}L${x + w * 0.14 * part} ${y + h * part}`, '#FFE0A0', 1.6, 0.12); }).join(''); };
  // Makes the two gradients that pyramid looks up by id. The height is that of the tallest pyramid
  // with this id; a lower one begins further down the gradient.
  const sides = (id, lit, shade, h) => linear(id + 'Light', [[0, lit], [1, shade]], 0, horizon - h, 0, horizon) + linear(id + 'Dark', [[0, shade], [1, '#1C0F38']], 0, horizon - h, 0, horizon);
  // Multiples with a remainder scatter the stars without chance, so each run writes the same sky.
  // Star 8 lands at 8, 206 with radius 1.8.
  const stars = Array.from({ length: 80 }, (_, i) => `<circle cx="${(i * 211) % wide}" cy="${(i * 67) % 300 - 30}" r="${0.8 + (i % 3) * 0.5}" fill="#FFE9C0" opacity="${0.25 + (i % 5) * 0.13}"/>`).join('');
  // Rows grow towards the viewer: the first is at 540, 12 high with slabs 110 wide, the last at
  // 720.6 with 40 and 292. Counting starts one slab left of the edge, so the half shift of odd
  // rows leaves no gap.
  const slabs = Array.from({ length: 8 }, (_, row) => { const y = horizon + 10 + row * row * 2.4 + row * 9, h = 12 + row * 4, w = 110 + row * 26; return Array.from({ length: Math.ceil(wide / w) + 2 }, (_, i) => `<rect x="${(i - 1) * w + (row % 2) * w / 2}" y="${y}" width="${w - 5}" height="${h}" rx="4" fill="${(i * 3 + row * 5) % 4 ? '#7A4324' : '#98592C'}" opacity="${0.35 + ((i * 7 + row) % 4) * 0.08}"/>`).join(''); }).join('');
  // The order gives the depth: the dusk lies behind the pyramids and sets them off, far ones come
  // before near ones, and the dune hides their feet. The crescent is an arc of radius 46 out and
  // one of 38 back between the same two points.
  room(at + 'night', gold() + linear('sky', [[0, '#150B36'], [0.45, '#35195A'], [0.74, '#8C3F58']]) + light('dusk', '#FFA24A', 0.75, 840, horizon, 1000, 230) + light('moon', '#FFE9C0', 0.5, 566, 150, 300, 260)
    + sides('far', '#94506A', '#4A2450', 150) + sides('near', '#B8684A', '#4E2548', 290) + linear('dune', [[0, '#6A3348'], [1, '#3A1A38']], 0, 470, 0, horizon) + linear('ground', [[0, '#7E4626'], [0.3, '#4A2620'], [1, '#1A0A1C']], 0, horizon, 0, 720) + light('pool', '#FFC46A', 0.6, 840, 560, 460, 90) + linear('foot', [[0, '#12061A', 0], [1, '#12061A', 0.9]], 0, 570, 0, 720),
    fill('sky') + stars + fill('moon') + '<path d="M586 106A46 46 0 1 0 604 176A38 38 0 1 1 586 106Z" fill="#FFF0C8"/>' + fill('dusk') + pyramid(700, 300, 150, 'far') + pyramid(1030, 260, 126, 'far') + pyramid(360, 560, 290, 'near') + pyramid(1370, 500, 250, 'near')
    + shape(`M0 ${horizon}V498Q180 470 400 502T840 506T1260 498T1680 490V${horizon}Z`, 'dune') + `<rect y="${horizon}" width="${wide}" height="260" fill="url(#ground)"/>` + slabs + fill('pool', 0, 470) + `<rect y="${horizon - 1}" width="${wide}" height="6" fill="${dark}"/><rect y="${horizon - 3}" width="${wide}" height="3" fill="url(#gold)" opacity=".8"/>` + fill('foot', 0, 570));
}
