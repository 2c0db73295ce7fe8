// Help at sea: by night a lighthouse finds a lifebelt with jokers for whoever has too few.
import { box, circle, ellipse, flat, line, polygon, smooth } from './enamel.mjs';
import { dice, paint } from './goldsmith.mjs';

/**
 * Gives text, not a number: use it only inside path data, after the sums are done.
 */
const n = v => v.toFixed(1);

/** A crest that repeats: its left and right ends meet at the same height. */
const swell = (width, y, height, count) => {
  // Each wave takes an equal share of the width: nine on 1920 are 213.3 wide.
  const step = width / count;
  let path = `M0 ${y}`;
  // One wave climbs from y, falls through a point 0.3 of the height above it, dips a little below
  // y and comes back to it. S mirrors the control point before it, so the slope has no kink there.
  // The path stays open, for the caller to close or to stroke.
  for (let i = 0; i < count; i++) path += `C${n(i * step + step * 0.3)} ${y - height} ${n(i * step + step * 0.42)} ${y - height} ${n(i * step + step * 0.56)} ${n(y - height * 0.3)}S${n(i * step + step * 0.86)} ${n(y + height * 0.4)} ${n((i + 1) * step)} ${y}`;
  return path;
};

paint('jokerbailout/sea', 1680, 720, p => {
  // Every random place in this picture comes from this one roll, in order: four values for a star,
  // one for a strip of moonlight, three for a glint.
  const roll = dice(29);
  p.fill('M0 0H1680V720H0Z', ['#0D0B33', '#1C2766 36%', '#2C5C92 62%', '#1B8A9E']);
  // n also rounds the opacity, which therefore moves in steps of a tenth. The stars end at 330,
  // well above the water at 424.
  for (let i = 0; i < 120; i++) p.add(`<circle cx="${n(roll(0, 1680))}" cy="${n(roll(0, 330))}" r="${n(roll(0.6, 2))}" fill="#FFF5E1" opacity="${n(roll(0.3, 0.95))}"/>`);
  // the moon, low over the water
  p.glow(330, 196, 330, '#FFE3A4', 0.55);
  p.fill(circle(330, 196, 62), ['#FFFBE8', '#FFE3A4', '#F3B65A'], { round: true });
  p.fill(circle(312, 182, 11), '#E9B765', { opacity: 0.35 });
  p.fill(circle(350, 214, 15), '#E9B765', { opacity: 0.3 });
  p.fill(circle(346, 168, 7), '#E9B765', { opacity: 0.3 });
  // clouds that the lamp has touched
  for (const [x, y, s, o] of [[150, 250, 1.1, 0.5], [520, 128, 0.9, 0.42], [860, 220, 1.3, 0.36], [1560, 150, 1, 0.4]])
    p.group(`transform="translate(${x} ${y}) scale(${s})" opacity="${o}"`, () => p.fill('M-130 22Q-124 -4 -84 -2Q-70 -36 -26 -26Q4 -52 40 -24Q78 -30 88 -2Q128 -2 130 22Z', ['#9CB8E8', '#3A5C9C']));
  // far coast
  p.fill('M0 424Q120 384 250 402T520 410T700 424V440H0Z', ['#2A3E86', '#1A2A66']);
  for (const [x, y] of [[96, 406], [128, 400], [236, 404], [252, 409], [420, 412]]) p.fill(circle(x, y, 2.2), '#FFD467');
  p.fill('M0 424H1680V720H0Z', ['#2F86A8', '#145C86 34%', '#0B2E62']);
  for (let i = 0; i < 15; i++) {
    // The strips of moonlight grow wider, lie further apart and turn fainter towards the viewer:
    // from 24 at 432 with opacity 0.62 to 150 at about 690 with 0.14.
    const w = 24 + i * 9, y = 432 + i * i * 1.1 + i * 3;
    p.fill(ellipse(330 + roll(-16, 16), y, w, 2 + i * 0.24), '#FFE3A4', { opacity: 0.62 - i * 0.034 });
  }
  // Glints lengthen with their distance below 410: at most about 9 near the horizon, but 23 to 78
  // at 640. The stroke thickens from about 1.5 to 3.3.
  for (let i = 0; i < 46; i++) { const y = roll(436, 640), w = (y - 410) * roll(0.1, 0.34); p.line(`M${n(roll(0, 1640))} ${n(y)}q${n(w / 2)} ${n(-w * 0.12)} ${n(w)} 0`, '#A8E6F0', 1.4 + (y - 430) / 110, 0.28); }
  // the rock and its house of light
  p.group('transform="translate(-575 0)"', () => {
    // Coordinates in this group are 575 too far right, and the transform takes that back: the lamp
    // at 1370 stands at 795 in the picture.
    p.piece(() => p.enamel(smooth([[1120, 470, 1], [1176, 410], [1250, 398], [1310, 352], [1404, 346], [1470, 392], [1560, 404], [1650, 476, 1], [1380, 500]]), ['#6C62A8', '#3A2E74', '#170F3C'], { wire: 0, shade: 22, light: 5 }));
    p.line('M1196 440L1240 420L1258 448M1330 392L1352 430L1330 462M1470 420L1490 458', '#8E84C8', 3, 0.5);
    p.piece(() => p.enamel(polygon([[1330, 362], [1344, 148], [1396, 148], [1410, 362]], 3), ['#FFFFFF', '#F3E4DC', '#B08CA4'], {
      wire: 2.6, shade: 16, light: 4, under: [[188, 44], [276, 44]].map(([y, h]) => flat(box(1320, y, 100, h), '#E0284F')).join(''),
    }));
    for (const y of [176, 256, 330]) { p.fill(box(1364, y - 10, 12, 22, 6), ['#FFF1BF', '#F3A93A']); }
    p.piece(() => { p.enamel(box(1328, 136, 84, 14, 4), ['#56459A', '#2B1C5C', '#130A31'], { wire: 2, shade: 4, light: 2 }); });
    // Comes before the lantern, so that the lantern lies over its own glow.
    p.glow(1370, 112, 190, '#FFE08A', 0.95);
    p.piece(() => {
      p.enamel(box(1346, 92, 48, 44, 4), ['#FFFFFF', '#FFF1BF', '#FFC85A'], { wire: 2, shade: 3, light: 2, over: line('M1362 92V136M1378 92V136', '#9C5518', 2) });
      p.enamel(polygon([[1336, 94], [1370, 62], [1404, 94]], 4), ['#F4709A', '#E0284F', '#7A0F32'], { wire: 2.2, shade: 7, light: 3 });
    });
    p.fill(circle(1370, 60, 5), '#F6C158');
    // Nine strokes of foam, 44 wide with gaps of 18; the last starts at 1626.
    for (let x = 1130; x < 1650; x += 62) p.line(`M${x} 484q20 -14 44 0`, '#E6FBFF', 4, 0.7);
  });
});

// The lamp's beam; it turns round its right end.
paint('jokerbailout/beam', 900, 300, p => p.fill('M900 146L0 0V300L900 154Z', ['#FFE9A800', '#FFE9A866 55%', '#FFF6D8CC'], { way: [0, 0, 1, 0] }));

// Three rows of water; the lifebelt swims between them.
for (const [name, colours, height, count] of [
  ['back', ['#3FB4C6', '#1B7CA2 30%', '#0D4C80'], 26, 9],
  ['middle', ['#2EA0BC', '#125F92 32%', '#0A3870'], 34, 7],
  ['front', ['#1F7FAA', '#0F4580 36%', '#0A2052'], 42, 6],
]) paint(`jokerbailout/wave-${name}`, 1920, 300, p => {
  // The same crest bounds the water and carries the foam, so the two cannot drift apart. At 60 it
  // leaves room above: even the highest control point, for a height of 42, is at 18.
  const crest = swell(1920, 60, height, count);
  // The crest ends at the right edge; from there the outline goes down to 300, back to the left
  // and up to its start.
  p.fill(`${crest}V300H0Z`, colours);
  p.line(crest, '#E6FBFF', 5, 0.85);
  p.group('transform="translate(0 15)"', () => p.line(crest, '#A8E6F0', 2.4, 0.4));
});
