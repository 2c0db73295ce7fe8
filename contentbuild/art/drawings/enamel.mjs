// Lays the layers of the house style round plain outlines, so that a new picture takes a few lines:
//   draw('slots/plum', p => {
//     p.wire('M66 28C66 18 70 12 78 8', 6, { contour: true });
//     p.enamel(circle(64, 70, 42), 'plum', { round: true, over: gloss(46, 52, 7, 13) });
//   });
// The grid is 128 wide. From back to front: dark contour, enamel, shade from the lower right, light from the upper left, gold wire.
import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

export const content = join(dirname(fileURLToPath(import.meta.url)), '../../../content');

// Each enamel: light, base, deep.
export const inks = {
  ruby: ['#FF7A86', '#E0284F', '#7A0A38'], rose: ['#FFC2CB', '#F4709A', '#A52C68'], amber: ['#FFC872', '#FB8A2C', '#AE3D14'],
  gold: ['#FFF0B6', '#F8BD4A', '#B4681C'], lemon: ['#FFF4A6', '#FFD140', '#D4860F'], emerald: ['#86F0B6', '#1BB47A', '#06594C'],
  leaf: ['#CDF184', '#5FBC3C', '#1B6A38'], lagoon: ['#9AF4EC', '#1AB3C6', '#0B5588'], sapphire: ['#94C0FF', '#3B6DF0', '#1C2B94'],
  amethyst: ['#D9B2FF', '#8F4DEA', '#431899'], plum: ['#A67BDB', '#5E2F9C', '#2A1157'], ivory: ['#FFFFFF', '#FCEBD2', '#DBAE93'],
  night: ['#56459A', '#2B1C5C', '#130A31'], silver: ['#FFFFFF', '#CDD3EE', '#7F83BA'], cocoa: ['#D98F5B', '#8E4A2B', '#4A1E1C'],
  coal: ['#5B4A86', '#2A1C4C', '#120926'],
};

const wireGradient = `<linearGradient id="wire" gradientUnits="userSpaceOnUse" x1="20" y1="8" x2="104" y2="122"><stop stop-color="#FFF3C6"/><stop offset=".45" stop-color="#F6C158"/><stop offset="1" stop-color="#9C5518"/></linearGradient>`;
const shadeGradient = `<linearGradient id="shade" x1=".2" y1=".1" x2=".85" y2=".95"><stop offset=".45" stop-color="#2A0645" stop-opacity="0"/><stop offset="1" stop-color="#2A0645" stop-opacity=".6"/></linearGradient>`;
const lightGradient = `<linearGradient id="light" x1=".12" y1=".02" x2=".62" y2=".75"><stop stop-color="#fff" stop-opacity=".85"/><stop offset=".7" stop-color="#fff" stop-opacity="0"/></linearGradient>`;

const n = value => (Math.round(value * 10) / 10).toString();
const at = (x, y) => `${n(x)} ${n(y)}`;

// Outlines.
export const circle = (x, y, r) => ellipse(x, y, r, r);
export const ellipse = (x, y, a, b) => `M${at(x - a, y)}A${at(a, b)} 0 1 1 ${at(x + a, y)}A${at(a, b)} 0 1 1 ${at(x - a, y)}Z`;
export const box = (x, y, w, h, r = 0) => polygon([[x, y], [x + w, y], [x + w, y + h], [x, y + h]], r);

/** Straight sides with soft corners; a third value of a point is its own radius. */
export function polygon(points, radius = 0) {
  const toward = (p, q, d) => { const l = Math.hypot(q[0] - p[0], q[1] - p[1]), k = Math.min(d, l / 2) / l; return at(p[0] + (q[0] - p[0]) * k, p[1] + (q[1] - p[1]) * k); };
  return points.map((p, i) => {
    const before = points.at(i - 1), after = points[(i + 1) % points.length], r = p[2] ?? radius;
    return r ? `${i ? 'L' : 'M'}${toward(p, before, r)}Q${at(p[0], p[1])} ${toward(p, after, r)}` : `${i ? 'L' : 'M'}${at(p[0], p[1])}`;
  }).join('') + 'Z';
}

export function star(x, y, outer, inner, count = 5, radius = 0, turn = -90) {
  return polygon(Array.from({ length: count * 2 }, (_, i) => {
    const angle = (turn + i * 180 / count) * Math.PI / 180, r = i % 2 ? inner : outer;
    return [x + r * Math.cos(angle), y + r * Math.sin(angle), i % 2 ? radius / 2 : radius];
  }));
}

/** A smooth closed line through the points; a third value 1 marks a corner. */
export function smooth(points) {
  const count = points.length, point = i => points[(i + count) % count];
  const slope = i => point(i)[2] ? [0, 0] : [(point(i + 1)[0] - point(i - 1)[0]) / 3, (point(i + 1)[1] - point(i - 1)[1]) / 3];
  return `M${at(...points[0])}` + points.map((p, i) => {
    const q = point(i + 1), longest = Math.hypot(q[0] - p[0], q[1] - p[1]) * 0.42;
    const cap = v => { const l = Math.hypot(...v); return l > longest ? v.map(c => c * longest / l) : v; };
    const [a, b] = [cap(slope(i)), cap(slope(i + 1))];
    return `C${at(p[0] + a[0], p[1] + a[1])} ${at(q[0] - b[0], q[1] - b[1])} ${at(q[0], q[1])}`;
  }).join('') + 'Z';
}

/** Completes the right half of an outline, given from top to bottom, with its mirror image. */
export const mirror = (half, middle = 64) => [...half, ...half.filter(p => Math.abs(p[0] - middle) > 0.01).reverse().map(p => [2 * middle - p[0], ...p.slice(1)])];

// Details inside an enamel.
export const gloss = (x, y, a, b, turn = 40, opacity = 0.7) => `<ellipse cx="${x}" cy="${y}" rx="${a}" ry="${b}" fill="#fff" opacity="${opacity}" transform="rotate(${turn} ${x} ${y})"/>`;
export const flat = (outline, colour, opacity = 1) => `<path d="${outline}" fill="${colour}"${opacity < 1 ? ` opacity="${opacity}"` : ''}/>`;
export const line = (path, colour, width, opacity = 1) => `<path d="${path}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"${opacity < 1 ? ` opacity="${opacity}"` : ''}/>`;

class Picture {
  #gradients = new Map([['wire', wireGradient], ['shade', shadeGradient], ['light', lightGradient]]);
  #shapes = [];
  #contour = [];
  #body = [];
  #width;

  constructor(contourWidth) {
    this.#width = contourWidth;
  }

  /** A filled region. Options: round (the gradient), wire (width, 0 = none), shade, light (widths), inside (no contour), under, over (details), turn (a transform). */
  enamel(outline, ink, { round = false, wire = 4.5, shade = 15, light = 5, inside = false, under = '', over = '', turn = '' } = {}) {
    const id = `s${this.#shapes.length + 1}`, use = attributes => `<use href="#${id}" ${attributes}/>`;
    this.#shapes.push(`<path id="${id}" d="${outline}"/><clipPath id="${id}c"><use href="#${id}"/></clipPath>`);
    if (!inside) this.#contour.push(use(turn && `transform="${turn}"`));
    const drawn = use(`fill="${this.#fill(ink, round)}"`)
      + `<g clip-path="url(#${id}c)">${under}${use(`fill="none" stroke="url(#shade)" stroke-width="${shade}"`)}${use(`fill="none" stroke="url(#light)" stroke-width="${light + wire}"`)}${over}</g>`
      + (wire ? use(`fill="none" stroke="url(#wire)" stroke-width="${wire}" stroke-linejoin="round"`) : '');
    this.#body.push(turn ? `<g transform="${turn}">${drawn}</g>` : drawn);
  }

  /** A gold line. */
  wire(path, width = 4, { contour = false } = {}) {
    if (contour) this.#contour.push(`<path d="${path}" fill="none"${width > 5 ? ` stroke-width="${width + this.#width}"` : ''}/>`);
    this.#body.push(line(path, 'url(#wire)', width));
  }

  /** Anything else, in front of what was drawn so far. */
  add(...details) {
    this.#body.push(...details);
  }

  #fill(ink, round) {
    const id = ink + (round ? '-round' : ''), [light, base, deep] = inks[ink];
    const stops = `<stop stop-color="${light}"/><stop offset=".5" stop-color="${base}"/><stop offset="1" stop-color="${deep}"/>`;
    this.#gradients.set(id, round ? `<radialGradient id="${id}" cx=".34" cy=".28" r=".8">${stops}</radialGradient>` : `<linearGradient id="${id}" x1=".15" y1="0" x2=".8" y2="1">${stops}</linearGradient>`);
    return `url(#${id})`;
  }

  toString() {
    return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 128 128">\n<defs>${[...this.#gradients.values()].join('')}${this.#shapes.join('')}</defs>\n`
      + `<g stroke="#1A0A30" stroke-width="${this.#width}" stroke-linejoin="round" stroke-linecap="round" fill="#1A0A30">${this.#contour.join('')}</g>\n${this.#body.join('\n')}\n</svg>\n`;
  }
}

/** Writes content/<address>.svg. */
export function save(address, svg) {
  const file = join(content, address + '.svg');
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(file, svg);
}

export function draw(address, paint, { contour = 10 } = {}) {
  const picture = new Picture(contour);
  paint(picture);
  save(address, picture.toString());
}
