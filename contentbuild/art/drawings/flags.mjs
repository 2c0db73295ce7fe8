// Round flags for the choice of language.
import { box, circle, draw, flat, polygon, star } from './enamel.mjs';

/**
 * Stripes share the height of 128 equally, and each is half a unit higher than its share, so that
 * the next one laps over its foot and no seam shows. Three colours start at 0, 42.67 and 85.33,
 * and the last runs to 128.5.
 */
const rows = (...colours) => colours.map((colour, i) => flat(box(0, i * 128 / colours.length, 128, 128 / colours.length + 0.5), colour)).join('');
const columns = (...colours) => colours.map((colour, i) => flat(box(i * 128 / colours.length, 0, 128 / colours.length + 0.5, 128), colour)).join('');
/**
 * The upright bar stands left of the middle, from 38 to 62, and the level one from 52 to 76. The
 * inner cross lies 6 further in on each side; without that colour nothing is added for it.
 */
const cross = (ground, outer, inner) => flat(box(0, 0, 128, 128), ground) + flat('M0 52H38V0H62V52H128V76H62V128H38V76H0Z', outer) + (inner ? flat('M0 58H44V0H56V58H128V70H56V128H44V70H0Z', inner) : '');
const diagonals = (width, colour) => `<path d="M0 0L128 128M128 0L0 128" stroke="${colour}" stroke-width="${width}"/>`;

/**
 * Parts are joined as text and later ones lie on top, so their order matters: the crescent of
 * tr_tr is a white disc under a smaller one in the ground's colour, 8 further right.
 */
const flags = {
  en_gb: flat(box(0, 0, 128, 128), '#1F3F9A') + diagonals(26, '#fff') + diagonals(9, '#D4213D') + flat('M0 44H44V0H84V44H128V84H84V128H44V84H0Z', '#fff') + flat('M0 52H52V0H76V52H128V76H76V128H52V76H0Z', '#D4213D'),
  de_de: rows('#241A2E', '#D8203A', '#FFCE3A'),
  pl_pl: rows('#FFFFFF', '#DC2440'),
  tr_tr: flat(box(0, 0, 128, 128), '#DC2033') + flat(circle(54, 64, 30), '#fff') + flat(circle(62, 64, 24), '#DC2033') + flat(star(88, 64, 14, 5.6, 5, 0, 180), '#fff'),
  es_es: flat(box(0, 0, 128, 128), '#CC1F36') + flat(box(0, 34, 128, 60), '#FFC93C') + flat(polygon([[36, 50], [56, 50], [56, 72], [46, 80], [36, 72]], 3), '#B8283C'),
  ru_ru: rows('#FFFFFF', '#2C4FB5', '#D6293C'),
  fr_fr: columns('#2747A8', '#FFFFFF', '#E0304A'),
  it_it: columns('#12935A', '#FFFFFF', '#D63045'),
  nl_nl: rows('#BE2438', '#FFFFFF', '#2A4A9E'),
  cs_cz: rows('#FFFFFF', '#D8263C') + flat('M0 0L64 64L0 128Z', '#274C94'),
  ro_ro: columns('#1F3FA0', '#FFD23C', '#D4213D'),
  hu_hu: rows('#CF2F44', '#FFFFFF', '#3F7F55'),
  da_dk: cross('#CE2038', '#fff'),
  sv_se: cross('#1E64AE', '#FFCF33'),
  pt_pt: flat(box(0, 0, 52, 128), '#12704A') + flat(box(52, 0, 76, 128), '#DC2436') + flat(circle(52, 64, 21), '#FFD23C') + flat(polygon([[42, 52], [62, 52], [62, 68], [52, 78], [42, 68]], 3), '#fff'),
  pt_br: flat(box(0, 0, 128, 128), '#12944C') + flat(polygon([[64, 20], [116, 64], [64, 108], [12, 64]]), '#FFD634') + flat(circle(64, 64, 23), '#23408F') + '<path d="M41 60Q66 54 86 74" fill="none" stroke="#fff" stroke-width="5"/>',
};
// The disc spans 9 to 119, so the corners of a cloth lie outside it.
for (const [locale, cloth] of Object.entries(flags))
  draw(`sidemenu/languages/${locale}`, p => p.enamel(circle(64, 64, 55), 'ivory', { under: cloth, shade: 12, light: 3, wire: 5 }));
