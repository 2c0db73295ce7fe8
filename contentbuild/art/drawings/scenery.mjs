// Backgrounds and what shines, flies or falls in front of them.
import { save } from './enamel.mjs';

const picture = (address, width, height, defs, body) => save(address, `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}" width="${width}" height="${height}">\n<defs>${defs}</defs>\n${body}\n</svg>\n`);
/**
 * A unit circle stretched by the transform, so a and b are the half axes of an ellipse. The colour
 * fades to nothing at the edge; middle takes further stops, which belong between offsets 0 and 1
 * because stops are read in rising order.
 */
const radial = (id, x, y, a, b, colour, opacity, middle = '') => `<radialGradient id="${id}" gradientUnits="userSpaceOnUse" cx="0" cy="0" r="1" gradientTransform="translate(${x} ${y}) scale(${a} ${b})"><stop stop-color="${colour}" stop-opacity="${opacity}"/>${middle}<stop offset="1" stop-color="${colour}" stop-opacity="0"/></radialGradient>`;
/**
 * The id has to be among the defs of the same picture; otherwise the rectangle has no gradient to
 * paint with.
 */
const fill = (id, width, height) => `<rect width="${width}" height="${height}" fill="url(#${id})"/>`;

// Pearl ripples run out from what matters.
const ripples = (x, y, strength = 0.5) => [70, 132, 204, 286, 378, 480, 592, 714]
  .map(r => `<circle cx="${x}" cy="${y}" r="${r}" fill="none" stroke="#D9BCFF" stroke-opacity="${(strength * Math.max(0.04, 1 - r / 680)).toFixed(3)}" stroke-width="1.6"/>`).join('');

// The room is drawn for the widest window; narrower ones show its middle.
const width = 1680, height = 720;
const night = '<linearGradient id="night" x1="0" y1="0" x2="0" y2="1"><stop stop-color="#1C1240"/><stop offset=".55" stop-color="#130C2B"/><stop offset="1" stop-color="#0D0820"/></linearGradient>';
/**
 * Both lights have their centres outside the picture, 58 above its top and 86 below its foot, so
 * only the near part of each glow is seen.
 */
const lamp = radial('lamp', 405, -58, 860, 470, '#764AC4', 0.55), ember = radial('ember', 1400, 806, 900, 430, '#A83460', 0.34);
/**
 * Night is opaque and has to lie at the bottom; the two lights fade out over it.
 */
const room = fill('night', width, height) + fill('lamp', width, height) + fill('ember', width, height);
picture('backgrounds/window', width, height, night + lamp + ember, room + ripples(1400, 20, 0.25));
picture('backgrounds/loading', width, height, night + lamp + ember + radial('glow', 904, 320, 480, 330, '#BE82FF', 0.6, '<stop offset=".5" stop-color="#824CD6" stop-opacity=".22"/>'), room + fill('glow', width, height) + ripples(904, 320));
picture('backgrounds/web', width, height, night + radial('glow', 840, 330, 560, 380, '#764AC4', 0.4), fill('night', width, height) + fill('glow', width, height) + ripples(840, 330));
// radial ends in transparency, but here the edge has to be darker than the middle, so its last
// stop is exchanged for a nearly opaque one. The pattern finds it by its offset of 1 and would
// miss it if radial wrote that attribute differently.
picture('backgrounds/dim', width, height, radial('dim', 840, 331, 900, 560, '#2A1654', 0.78).replace(/<stop offset="1"[^>]*>/, '<stop offset="1" stop-color="#090418" stop-opacity=".9"/>'), fill('dim', width, height));

// White pictures are coloured at run time.
picture('effects/glow', 256, 256, radial('g', 128, 128, 128, 128, '#FFFFFF', 1, '<stop offset=".35" stop-color="#FFFFFF" stop-opacity=".45"/>'), fill('g', 256, 256));
picture('effects/ripple', 768, 768, '', '<circle cx="384" cy="384" r="380" fill="none" stroke="#fff" stroke-width="3"/>');
// All four curves have the centre as their control point, which draws the sides inward and leaves
// four thin points.
picture('effects/spark', 64, 64, '', '<path d="M32 2Q32 32 62 32Q32 32 32 62Q32 32 2 32Q32 32 32 2Z" fill="#fff" stroke="#fff" stroke-width="2" stroke-linejoin="round"/>');
picture('effects/confetti', 24, 32, '', '<rect x="3" y="3" width="18" height="26" rx="3" fill="#fff"/>');
picture('effects/confetti-strip', 12, 40, '', '<rect x="2" y="2" width="8" height="36" rx="3" fill="#fff"/>');
picture('effects/dust', 32, 32, radial('g', 16, 16, 16, 16, '#FFFFFF', 1, '<stop offset=".3" stop-color="#FFFFFF" stop-opacity=".9"/>'), fill('g', 32, 32));

const rays = Array.from({ length: 18 }, (_, i) => {
  // A ray starts every 20 degrees and is 0.17 radians, about 9.7 degrees, wide, so rays and gaps
  // are nearly equal. Its ends lie 900 out, beyond the corners at 724, so the picture's border
  // cuts them and no straight end shows.
  const edge = a => `${(512 + 900 * Math.cos(a)).toFixed(0)} ${(512 + 900 * Math.sin(a)).toFixed(0)}`, a = i * Math.PI / 9;
  return `M512 512L${edge(a)}L${edge(a + 0.17)}Z`;
}).join('');
picture('effects/rays', 1024, 1024, radial('g', 512, 512, 512, 512, '#D9BCFF', 0.7), `<path d="${rays}" fill="url(#g)"/>`);

const pearl = '<radialGradient id="pearl" cx=".34" cy=".28" r=".8"><stop stop-color="#fff"/><stop offset=".5" stop-color="#FCEBE0"/><stop offset="1" stop-color="#C08AC4"/></radialGradient>';
const wire = '<linearGradient id="wire" x1=".1" y1="0" x2=".75" y2="1"><stop stop-color="#FFF3C6"/><stop offset=".45" stop-color="#F6C158"/><stop offset="1" stop-color="#9C5518"/></linearGradient>';
const ground = '<radialGradient id="ground" cx=".3" cy=".16" r="1"><stop stop-color="#8F5CE6"/><stop offset=".5" stop-color="#472A94"/><stop offset="1" stop-color="#1A0D40"/></radialGradient>';
const rings = [92, 118, 146, 176].map((r, i) => `<circle cx="128" cy="128" r="${r}" fill="none" stroke="#E6D0FF" stroke-opacity="${0.5 - i * 0.11}" stroke-width="3"/>`).join('');
// The pearl is drawn twice. The second circle's fill and gold stroke cover the inner part of the
// dark stroke, which reaches 77 from the centre; the gold ends at 72.5, so 4.5 units of dark
// remain around it.
picture('appicon', 256, 256, pearl + wire + ground + '<clipPath id="tile"><rect x="10" y="10" width="236" height="236" rx="56"/></clipPath>',
  `<g clip-path="url(#tile)">${fill('ground', 256, 256)}${rings}</g><rect x="12" y="12" width="232" height="232" rx="54" fill="none" stroke="url(#wire)" stroke-width="9"/>`
  + '<circle cx="128" cy="138" r="76" fill="#0D0622" fill-opacity=".4"/><circle cx="128" cy="128" r="68" fill="url(#pearl)" stroke="#1A0A30" stroke-width="18"/><circle cx="128" cy="128" r="68" fill="url(#pearl)" stroke="url(#wire)" stroke-width="9"/><ellipse cx="103" cy="96" rx="14" ry="24" fill="#fff" fill-opacity=".85" transform="rotate(42 103 96)"/>');
