// What turns while it flies: a coin, and the edges that give coin and chip their thickness.
import { box, circle, draw, flat, gloss, star } from './enamel.mjs';

/**
 * Rounding up carries the bands to the lower edge: a step of 7 gives 19 bands, the last at 126,
 * and a step of 32 gives 4.
 */
const ridges = (colour, opacity, height, step) =>
  Array.from({ length: Math.ceil(128 / step) }, (_, i) => flat(box(0, i * step, 128, height), colour, opacity)).join('');

draw('effects/turning/coin', p => {
  p.enamel(circle(64, 64, 55), 'gold', { round: true, wire: 4, shade: 12, light: 8 });
  p.enamel(circle(64, 64, 41), 'lemon', { round: true, wire: 3, shade: 8, light: 0, inside: true });
  p.enamel(star(64, 65, 28, 14, 5, 6), 'gold', { wire: 3, shade: 7, light: 5, inside: true });
  p.add(gloss(40, 32, 5, 13, 48, 0.8));
});

for (const name of ['back', 'middle']) {
  // The plain ground comes first and the ridges lie on it, light for 3 of every 7 units here and
  // for 13 of every 32 on the chip. Back and middle differ in name only.
  draw(`effects/turning/coin-${name}`, p => p.enamel(circle(64, 64, 55), 'gold', { wire: 0, light: 0, shade: 0, under: flat(circle(64, 64, 55), '#C57A22') + ridges('#FFE08A', 0.75, 3, 7) }));
  draw(`effects/turning/chip-${name}`, p => p.enamel(circle(64, 64, 55.6), 'ruby', { wire: 0, light: 0, shade: 0, under: flat(circle(64, 64, 55.6), '#A0123F') + ridges('#FFF0DA', 1, 13, 32) }));
}
