// The signs that clubs carry on their gable, and the signpost that leads to them.
import { box, mirror, smooth, star } from './enamel.mjs';
import { dice, paint } from './goldsmith.mjs';

/**
 * Only the right half is written, from top to bottom, on a grid of 160 with its middle at 80.
 * Points on the middle are not doubled, so the shield grows from 6 to 10. A corner mark of 1
 * survives the mirroring.
 */
const shapes = {
  shield: smooth(mirror([[80, 8, 1], [110, 20], [142, 22, 1], [145, 78], [122, 122], [80, 152, 1]], 80)),
  crest: smooth(mirror([[80, 10], [120, 12], [146, 26, 1], [140, 96], [114, 134], [80, 152, 1]], 80)),
  round: smooth(mirror([[80, 8], [132, 28], [152, 80], [132, 132], [80, 152]], 80)),
  banner: smooth(mirror([[80, 12], [138, 10, 1], [140, 80], [138, 146, 1], [80, 122, 1]], 80)),
};
/**
 * Light, base and deep, in the order that inks has in enamel.mjs. Names such as ruby and plum
 * exist there too with other colours; here the arrays themselves are handed over, not the names.
 */
const plum = ['#8F6BE0', '#4A2C9A', '#1D0D4A'], teal = ['#4FC8C0', '#147A88', '#083450'], ruby = ['#F0708A', '#A81848', '#480822'], moss = ['#7AD08A', '#1F7C50', '#083A30'];
const amber = ['#FFD98A', '#D07A1E', '#5A2408'], rose = ['#FFB0D0', '#C23A86', '#500C48'], blue = ['#8AB8FF', '#2B58C8', '#0C1C60'], night = ['#6A78B8', '#2A3474', '#0C1038'];

// Each row gives file name, motif, key of shapes, ink and, if it differs from 96, the size of the
// motif; the dragon takes 102.
for (const [name, motif, shape, ink, size = 96] of [
  ['foxes', 'slots/fox', 'crest', teal], ['dragons', 'slots/dragon', 'shield', ruby, 102], ['moons', 'slots/moon', 'round', night], ['clovers', 'slots/clover', 'crest', moss],
  ['cats', 'slots/cat', 'banner', rose], ['roses', 'slots/rose', 'shield', blue], ['stars', 'pieces/star', 'round', plum], ['bears', 'avatars/bear', 'banner', amber],
  ['lions', 'avatars/lion', 'shield', moss], ['crowns', 'pieces/crown', 'crest', ruby], ['comets', 'slots/rocket', 'round', blue],
  ['logo_qnb', 'slots/feather', 'banner', night], ['logo_rvp', 'slots/anchor', 'round', teal], ['logo_hlv', 'slots/horseshoe', 'crest', amber],
]) paint(`clubs/clublogos/${name}`, 160, 160, p => {
  p.glow(80, 80, 80, '#FFD467', 0.35);
  p.piece(() => p.enamel(shapes[shape], ink, { wire: 5, shade: 12, light: 4 }));
  // The lower edge of the banner rises to 122 in the middle, where the other shapes reach 152, so
  // its motif sits 10 higher.
  p.motif(motif, 80, shape === 'banner' ? 70 : 80, size);
}, { contour: 8 });

// Three boards point into the wood; their words are written by the screen.
paint('clubs/post', 120, 560, p => {
  // The outline is kept because it serves twice, as the post and as the clip for its grain. A
  // stroke from 520 with a length of 60 would end at 580, below the foot at 552.
  const roll = dice(23), wood = 'M42 22Q60 6 78 22L82 552H38Z';
  p.piece(() => p.enamel(wood, ['#C98252', '#8A4A2E', '#46212A'], { wire: 3, shade: 14, light: 3 }));
  p.clip(wood, () => { for (let i = 0; i < 22; i++) { const x = roll(42, 78), y = roll(20, 520); p.line(`M${x} ${y}v${roll(16, 60)}`, '#46212A', 1.8, 0.4); } });
  p.enamel(star(60, 40, 15, 7, 5, 3), 'gold', { wire: 1.6, shade: 4, light: 2 });
  // T mirrors the control point of the first curve, which rounds off the right half. With s = 20 a
  // tuft is 40 wide and 32 high; the tufts come last to cover the foot of the post.
  for (const [x, s] of [[30, 20], [92, 16], [58, 24]]) p.enamel(`M${x - s} 556Q${x - s} ${556 - s * 1.7} ${x} ${556 - s * 1.6}T${x + s} 556Z`, ['#5FBC6A', '#1F7C50', '#083A30'], { wire: 1.5, shade: 5, light: 2 });
}, { contour: 7 });

// A board that points to the right.
paint('clubs/board', 420, 96, p => {
  // The points marked 1 stay sharp and form the ends and the tip at 410; the unmarked ones bow the
  // long sides and notch the left end.
  p.piece(() => p.enamel(smooth([[10, 12, 1], [190, 7], [352, 12, 1], [410, 48, 1], [352, 86, 1], [190, 90], [10, 84, 1], [20, 48]]), ['#DDA06A', '#95532F', '#4E2622'], { wire: 3.5, shade: 12, light: 3 }));
  p.line('M26 32Q140 24 230 32T366 30M24 66Q150 74 240 64T362 68', '#4E2622', 1.6, 0.35);
  for (const x of [30, 346]) p.add(`<circle cx="${x}" cy="48" r="4.5" fill="#FFE39A" stroke="#7A3F10" stroke-width="1.6"/>`);
}, { contour: 7 });
