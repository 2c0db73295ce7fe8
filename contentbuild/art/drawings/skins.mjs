// The skin "lagoon": the same drawings with blue surfaces where the main skin has violet ones. Gold stays gold.
import { readdirSync, readFileSync } from 'node:fs';
import { content, save } from './enamel.mjs';

const turned = colour => {
  const [r, g, b] = [1, 3, 5].map(i => parseInt(colour.slice(i, i + 2), 16) / 255);
  const high = Math.max(r, g, b), low = Math.min(r, g, b), span = high - low;
  // Greys, and colours whose strongest part is not blue, are left alone, gold among them.
  if (span < 0.03 || high !== b) return colour;
  // With blue the highest, one formula gives the hue; taking 42 degrees off turns violet to blue:
  // #764AC4 goes from about 262 to 220 and becomes #4A73C4.
  const hue = 240 + 60 * (r - g) / span, sextant = (hue - 42) / 60;
  if (hue < 235) return colour;
  const part = n => { const k = (n + sextant) % 6; return Math.round(255 * (high - span * Math.max(0, Math.min(k, 4 - k, 1)))).toString(16).padStart(2, '0'); };
  return `#${part(5)}${part(3)}${part(1)}`.toUpperCase();
};

// The window, the dim and the frames have to be saved before this runs, since it reads their
// files.
for (const address of ['backgrounds/window', 'backgrounds/dim', ...readdirSync(`${content}/frames`).map(file => `frames/${file.slice(0, -4)}`)]) {
  // The word boundary passes over colours of eight digits, which carry their own opacity.
  const drawn = readFileSync(`${content}/${address}.svg`, 'utf8'), painted = drawn.replace(/#[0-9A-F]{6}\b/gi, turned);
  if (painted !== drawn) save(`skins/lagoon/${address}`, painted);
}
