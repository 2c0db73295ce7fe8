// Faces of controls, badges and list rows. All stretch as nine slices; their edges stand in content/pictures.xml.
import { save, star } from './enamel.mjs';

/**
 * Stops are written as a colour and, if wanted, a place. The keys are the rim names that face
 * looks up; any other rim is taken as a plain hex colour.
 */
const rims = {
  gold: ['#FFF3C6', '#F6C158 45%', '#9C5518'],
  violet: ['#FFE7A9', '#E0A244 22%', '#8D6092 52%', '#54398C 78%', '#6A4AA2'],
};

/**
 * Numbers the gradients within one picture. face and button set it back to 0, so the ids in a file
 * do not depend on what was drawn before it.
 */
let count = 0;
/**
 * Returns the reference for a fill or stroke and the definition that must stand in the same
 * picture's defs. Without a second argument the gradient runs from top to bottom.
 */
function gradient(stops, way = 'x1="0" y1="0" x2="0" y2="1"') {
  const id = `g${++count}`;
  const marks = stops.map((stop, i) => {
    // Stops without a place are spread evenly by their index: three of them fall on 0%, 50% and
    // 100%. A single stop needs a place of its own, because 0 divided by 0 would give NaN%.
    const [colour, place = `${i * 100 / (stops.length - 1)}%`] = stop.split(' ');
    // Nine characters mean that two hex digits of alpha follow the colour. They become an opacity
    // with two decimals: 33 is 51 of 255, so 0.2.
    const alpha = colour.length === 9 ? ` stop-opacity="${+(parseInt(colour.slice(7), 16) / 255).toFixed(2)}"` : '';
    return `<stop offset="${place}" stop-color="${colour.slice(0, 7)}"${alpha}/>`;
  });
  return { use: `url(#${id})`, def: `<linearGradient id="${id}" ${way}>${marks.join('')}</linearGradient>` };
}

/** A rounded face: size, radius, fill from top to bottom, a rim round it, a light line inside its top, a shade below its top (sunk) or above its foot. */
function face(name, width, height, radius, fill, { rim, rimWidth = 1.5, light, sunk, foot } = {}) {
  count = 0;
  const defs = [], parts = [];
  // Collects the definition on the way and hands back only the reference. The defs are therefore
  // complete only after the last part is pushed, which is why they are joined in the call to save.
  const paint = (stops, way) => { const made = gradient(stops, way); defs.push(made.def); return made.use; };
  // The corner radius shrinks with the inset, which keeps the corners of nested outlines
  // concentric. An inset must stay below the radius.
  const rect = (inset, attributes) => `<rect x="${inset}" y="${inset}" width="${width - 2 * inset}" height="${height - 2 * inset}" rx="${radius - inset}" ${attributes}/>`;
  // A stroke lies half on each side of its path, so the rectangle moves in by half the rim. With
  // 1.5 it starts at 0.75 and the rim ends exactly at the picture's edge.
  const edge = rim ? rimWidth / 2 : 0;
  // A named rim becomes a slanting gradient, from the upper left to the lower right. A plain one
  // keeps its first seven characters here, and its alpha goes into the next line: #F4709AB0 is
  // stroked in #F4709A at 0.69.
  const rimPaint = rims[rim] ? paint(rims[rim], 'x1=".1" y1="0" x2=".75" y2="1"') : rim?.slice(0, 7);
  const rimAlpha = rim?.length === 9 && !rims[rim] ? ` stroke-opacity="${+(parseInt(rim.slice(7), 16) / 255).toFixed(2)}"` : '';
  // An empty fill list gives no fill at all, so a face can be a bare ring.
  parts.push(rect(edge, `fill="${fill.length ? paint(fill) : 'none'}"${rim ? ` stroke="${rimPaint}" stroke-width="${rimWidth}"${rimAlpha}` : ''}`));
  // The shade ends about 9 units below the top whatever the height: 3% of 320, 19% of 48. It fades
  // to the same colour with alpha 00, so the hue does not shift on the way.
  if (sunk) parts.push(rect(rimWidth, `fill="${paint([`${sunk}`, `${sunk.slice(0, 7)}00 ${Math.round(900 / height)}%`])}"`));
  // Covers the lowest 32 units: at a height of 320 it begins at 90%. The share is reckoned from
  // the height, so a face of 32 or less would be shaded from its very top.
  if (foot) parts.push(rect(rimWidth, `fill="${paint([`${foot.slice(0, 7)}00 ${Math.round(100 - 3200 / height)}%`, foot])}"`));
  // The line is 1.5 wide and its middle lies 0.75 inside the rim, so the two touch without
  // overlapping. It fades out after about 29 units, but at 40% of the height at the latest: 9% of
  // 320, 40% of 48.
  if (light) parts.push(rect((rim ? rimWidth : 0) + 0.75, `fill="none" stroke="${paint([light, `${light.slice(0, 7)}00 ${Math.min(40, Math.round(2900 / height))}%`])}" stroke-width="1.5"`));
  save(`frames/${name}`, `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}" width="${width}" height="${height}">\n<defs>${defs.join('')}</defs>\n${parts.join('')}\n</svg>\n`);
}

// As high as cards are, or the colours of the stretched middle would show as stripes.
face('frame', 96, 320, 24, ['#342262', '#22154A 46%', '#1A1039'], { rim: 'violet', light: '#FFF0D633', foot: '#0A041E48' });
// Size and radius are those of frame. The rim of 2 moves the light line in from 2.25 to 2.75.
face('frame-lit', 96, 320, 24, ['#6842B0', '#3C2475 46%', '#291A58'], { rim: 'gold', rimWidth: 2, light: '#FFF0D666' });
// No light here: the shade at the top makes this face look sunk instead of raised.
face('frame-done', 96, 320, 24, ['#21154A', '#150C31'], { rim: '#4A3285', sunk: '#04010E80' });
face('popup', 96, 320, 28, ['#342262', '#22154A 46%', '#1A1039'], { rim: 'violet', light: '#FFF0D633', foot: '#0A041E48' });
face('card-missed', 96, 320, 24, ['#5A1B4C', '#2B1244 55%', '#1A1039'], { rim: '#F4709AB0', light: '#FFF0D633' });
face('tool', 48, 48, 15, ['#3B2870', '#2A1A58', '#201245'], { rim: 'violet', light: '#FFF0D640' });
face('tool-pressed', 48, 48, 15, ['#1A0F38', '#22154A'], { rim: 'violet', sunk: '#04010EA0' });

/** A button of 64x52: its face stands 4 above the lip, or 1 when it is pressed. */
function button(name, fill, lip, { light, deep, low = 0 } = {}) {
  count = 0;
  const defs = [], paint = stops => { const made = gradient(stops); defs.push(made.def); return made.use; };
  // The lip fills 4 to 52. A face at 0 leaves 4 of it in sight, one at 3 leaves 1. Only whether
  // low is zero counts; its amount is not used.
  const top = low ? 3 : 0, rect = attributes => `<rect y="${top}" width="64" height="48" rx="16" ${attributes}/>`;
  const parts = [`<rect y="4" width="64" height="48" rx="16" fill="${lip}"/>`, rect(`fill="${paint(fill)}"`)];
  // Alpha digits are appended to deep and light as text, so both must be plain colours of seven
  // characters. The shade covers the upper 17% of the face, about 8 units.
  if (low) parts.push(rect(`fill="${paint([`${deep}90`, `${deep}00 17%`])}"`));
  else {
    // Runs along the upper edge and round both corners. Its gradient is measured on the path's own
    // box, from 1 to 17, so the light is gone where the line ends. The fixed heights fit because a
    // raised face has its top at 0.
    parts.push(`<path d="M1 17V16A15 15 0 0 1 16 1H48A15 15 0 0 1 63 16V17" fill="none" stroke="${paint([light, `${light}CC 45%`, `${light}00`])}" stroke-width="2"/>`);
    // The counterpart at the foot, from 32 to 47: clear down to 40% of that stretch, then
    // darkening to an alpha of 0.35 at the bottom.
    parts.push(`<path d="M1 32A15 15 0 0 0 16 47H48A15 15 0 0 0 63 32" fill="none" stroke="${paint([`${deep}00`, `${deep}00 40%`, `${deep}59`])}" stroke-width="2"/>`);
  }
  save(`frames/${name}`, `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 64 52" width="64" height="52">\n<defs>${defs.join('')}</defs>\n${parts.join('')}\n</svg>\n`);
}

/**
 * Shared by the four states of each button, so that only the fill, the lip and low change between
 * them.
 */
const goldLip = { light: '#FFF7D8', deep: '#B05C0E' }, plumLip = { light: '#C9AEF2', deep: '#180A3A' };
button('button-gold', ['#FFE89D', '#FDCB57 46%', '#F2A336'], '#94500F', goldLip);
button('button-gold-over', ['#FFF6AE', '#FFDA60 46%', '#FFB03C'], '#A65C14', goldLip);
button('button-gold-pressed', ['#EDD892', '#EBBD52 46%', '#E19833'], '#94500F', { ...goldLip, low: 3 });
button('button-gold-busy', ['#F8E5AB', '#F0C86D 46%', '#E2A44F'], '#8A5219', goldLip);
button('button-plum', ['#7C5AC4', '#5B3DA0 48%', '#472D86'], '#25144F', plumLip);
button('button-plum-over', ['#8B66DC', '#6747B6 48%', '#523699'], '#2E1A60', plumLip);
button('button-plum-pressed', ['#6E50AE', '#54389A 48%', '#42297C'], '#25144F', { ...plumLip, low: 3 });
button('button-plum-busy', ['#785DB2', '#584090 48%', '#443077'], '#271952', plumLip);
// These come from face, not button: they have no lip, are 48 high instead of 52, and their fills
// let the ground show through.
face('button-quiet-over', 64, 48, 16, ['#ECD8FF30', '#ECD8FF2A'], { rim: '#FFE4A0D8', rimWidth: 2 });
face('button-quiet-pressed', 64, 48, 16, ['#0D062288', '#0D062270'], { rim: '#FFDC8CB2', rimWidth: 2, sunk: '#04010E70' });
face('button-quiet-busy', 64, 48, 16, ['#ECD8FF0F', '#ECD8FF0F'], { rim: '#FFDC8C8C', rimWidth: 2 });

face('tab', 48, 44, 12, ['#6A49B8', '#4A3088', '#3B2474'], { rim: 'gold', light: '#E2CCFF80' });
face('row', 64, 56, 14, ['#1D1240', '#170E35'], { rim: '#A482DC40' });
face('row-lit', 64, 56, 14, ['#5A3DA4', '#432B82', '#37216E'], { rim: 'gold', rimWidth: 2, light: '#E2CCFF60' });

face('field', 64, 48, 14, ['#0C0620', '#120A2A'], { rim: '#A482DC66', sunk: '#02000AA0' });
// With no fill this is a ring alone, and whatever lies beneath it stays visible.
face('field-active', 64, 48, 14, [], { rim: '#FFD467', rimWidth: 2.5 });
face('field-wrong', 64, 48, 14, ['#1C0722', '#220A2C'], { rim: '#F4709A', rimWidth: 2.5, sunk: '#02000AA0' });
face('field-wrong-ring', 64, 48, 14, [], { rim: '#F4709A', rimWidth: 2.5 });

// A radius of 17 is half the height, which makes the ends full half circles.
face('switch', 60, 34, 17, ['#0E0624', '#120A2A'], { rim: '#A482DC73', sunk: '#02000ACC' });
face('switch-lit', 60, 34, 17, ['#C97B1E', '#F6B847'], { rim: '#FFE3A4', sunk: '#5A280699' });

// What a card says about itself at its foot.
face('status', 40, 34, 10, ['#0A051C8C', '#0A051C8C'], { rim: '#A482DC40' });
face('status-done', 40, 34, 10, ['#0C6A50', '#07513F'], { rim: '#2EBE8A90' });

// The shop's tabs: tall ones at the side.
face('side-tab', 64, 76, 18, ['#23164A99', '#23164A99'], { rim: '#7A5DB859' });
face('side-tab-lit', 64, 76, 18, ['#5B3DA0', '#38237A'], { rim: 'gold', rimWidth: 2, light: '#E2CCFF60' });

// Rings outside of controls and frames: white, to be tinted.
face('ring', 64, 64, 22, [], { rim: '#FFFFFF', rimWidth: 2.5 });
// The inset of 2 leaves a path radius of 18, so the ring's outer corner has the stated 20 and its
// inner one 16.
face('halo', 64, 64, 20, [], { rim: '#FFFFFF', rimWidth: 4 });
face('halo-big', 80, 80, 30, [], { rim: '#FFFFFF', rimWidth: 6 });

face('check', 32, 32, 9, ['#0E0624', '#120A2A'], { rim: '#A482DC80', sunk: '#02000ACC' });
face('check-lit', 32, 32, 9, ['#FFE39A', '#F4AC3C'], { rim: '#FFF1BF', light: '#FFF7D8' });

// Thick bars; the thin ones are half as high.
face('bar-track-big', 48, 24, 12, ['#0E0624', '#0E0624'], { rim: '#A482DC59', sunk: '#02000ACC' });
// Three lower than the track, which is twice the 1.5 of the track's rim. There is no rim here, so
// the light line starts 0.75 from the edge.
face('bar-fill-big', 48, 21, 10.5, ['#FFE9A0', '#F9BC48 50%', '#DE8524'], { light: '#FFFCE8CC' });

face('count', 26, 26, 13, ['#DE3159', '#A81240'], { rim: '#FFE3A4', rimWidth: 2 });
face('tag-gold', 32, 24, 8, ['#FFE79A', '#F5B444'], { light: '#FFFFFF90' });
face('tag-ruby', 32, 24, 8, ['#DC2F57', '#A81240'], { light: '#FFFFFF70' });
face('tag-emerald', 32, 24, 8, ['#12835C', '#075F4C'], { light: '#FFFFFF70' });
face('tag-amethyst', 32, 24, 8, ['#8350D8', '#5A2DA8'], { light: '#FFFFFF70' });
face('time', 32, 26, 13, ['#0D0622E0', '#0D0622E0'], { rim: '#FFE2A070' });
face('plate', 40, 32, 10, ['#0D0622C8', '#0D0622C8'], { rim: '#FFDD94A0' });
face('level', 32, 24, 12, ['#FFE89D', '#FDCB57 46%', '#F2A336'], { rim: '#4A1B12', rimWidth: 2 });
face('round-gold', 36, 36, 18, ['#FFE89D', '#FDCB57 46%', '#F2A336'], { rim: '#94500F', light: '#FFF7D8' });
// Two equal stops give an even colour; the list needs two because places are shared out between
// first and last.
face('dot', 10, 10, 5, ['#7A5DB8', '#7A5DB8']);
// Same height and radius as dot, but 26 wide, so the circle becomes a pill.
face('dot-lit', 26, 10, 5, ['#FFE9A0', '#F9BC48']);
face('line', 16, 2, 1, ['#A482DC60', '#A482DC60']);

// Round pieces that do not stretch.
const round = (name, size, body) => save(`frames/${name}`, `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${size} ${size}" width="${size}" height="${size}">\n${body}\n</svg>\n`);
/**
 * The same three stops as the gold rim above, written out because these round pictures are put
 * together by hand and do not pass through gradient. A stop without an offset stands at 0.
 */
const gold = (id, units = '') => `<linearGradient id="${id}" ${units} x1=".1" y1="0" x2=".75" y2="1"><stop stop-color="#FFF3C6"/><stop offset=".45" stop-color="#F6C158"/><stop offset="1" stop-color="#9C5518"/></linearGradient>`;
/**
 * Its id is fixed as p, so a picture can hold either this or a ground of its own under that id, as
 * switch-off does.
 */
const pearl = '<radialGradient id="p" cx=".36" cy=".28" r=".8"><stop stop-color="#fff"/><stop offset=".55" stop-color="#FCEBD2"/><stop offset="1" stop-color="#D0A08E"/></radialGradient>';
/**
 * A shadow centred at 17 across. Its lower edge must stay within 34: for the knob, 19 and 15 just
 * reach it.
 */
const below = (y, r) => `<circle cx="17" cy="${y}" r="${r}" fill="#060214" fill-opacity=".38"/>`;
// Radius 13.7 and half the stroke make 15, the size of the shadow, which lies 2 lower and so shows
// as a crescent at the foot.
round('knob', 34, `<defs>${pearl}${gold('r')}</defs>${below(19, 15)}<circle cx="17" cy="17" r="13.7" fill="url(#p)" stroke="url(#r)" stroke-width="2.6"/>`);
const sign = ink => `fill="none" stroke="${ink}" stroke-width="2.6" stroke-linecap="round" stroke-linejoin="round"`;
round('switch-on', 34, `<defs>${pearl}</defs>${below(18.5, 14)}<circle cx="17" cy="17" r="14" fill="url(#p)"/><path d="M11.3 17.4L15.3 21.4L22.9 13.2" ${sign('#3B1A06')}/>`);
// The faint ring of 1.2 on a radius of 13.4 ends at 14, flush with the disc.
round('switch-off', 34, `<defs><linearGradient id="p" x1="0" y1="0" x2="0" y2="1"><stop stop-color="#7C5AC4"/><stop offset="1" stop-color="#472D86"/></linearGradient></defs>${below(18.5, 14)}<circle cx="17" cy="17" r="14" fill="url(#p)"/><circle cx="17" cy="17" r="13.4" fill="none" stroke="#E2CCFF" stroke-opacity=".25" stroke-width="1.2"/><path d="M12.6 12.6L21.4 21.4M21.4 12.6L12.6 21.4" ${sign('#FFF5E1')}/>`);
round('pointer', 16, '<path d="M1 2H15L8 12Z" fill="#F6C158"/>');

// Gold covers 42.5 to 47.5 from the centre. The dark line reaches from 41 to 42.6 and laps over it
// slightly, so no gap opens between them.
round('avatar-ring', 96, `<defs>${gold('r')}</defs><circle cx="48" cy="48" r="45" fill="none" stroke="url(#r)" stroke-width="5"/><circle cx="48" cy="48" r="41.8" fill="none" stroke="#12052B" stroke-opacity=".6" stroke-width="1.6"/>`);
// A radius of 45 ends in the middle of the gold band of avatar-ring, which hides this edge when
// both share a centre.
round('avatar-ground', 96, '<defs><radialGradient id="p" cx=".36" cy=".26" r=".85"><stop stop-color="#B58BF2"/><stop offset=".5" stop-color="#6B40BC"/><stop offset="1" stop-color="#2D1065"/></radialGradient></defs><circle cx="48" cy="48" r="45" fill="url(#p)"/>');
round('disc', 96, `<defs>${gold('r')}<radialGradient id="p" cx=".36" cy=".26" r=".85"><stop stop-color="#7C55C8"/><stop offset=".6" stop-color="#432A86"/><stop offset="1" stop-color="#22124E"/></radialGradient></defs><circle cx="48" cy="48" r="45" fill="url(#p)" stroke="url(#r)" stroke-width="4"/>`);
round('disc-ruby', 96, `<defs>${gold('r')}<radialGradient id="p" cx=".36" cy=".26" r=".85"><stop stop-color="#F4709A"/><stop offset=".5" stop-color="#C42450"/><stop offset="1" stop-color="#7A0A38"/></radialGradient></defs><circle cx="48" cy="48" r="45" fill="url(#p)" stroke="url(#r)" stroke-width="4"/>`);
round('disc-emerald', 96, `<defs>${gold('r')}<radialGradient id="p" cx=".36" cy=".26" r=".85"><stop stop-color="#3CC592"/><stop offset=".5" stop-color="#12835C"/><stop offset="1" stop-color="#06493C"/></radialGradient></defs><circle cx="48" cy="48" r="45" fill="url(#p)" stroke="url(#r)" stroke-width="4"/>`);

round('burst', 64, `<defs>${gold('r')}<linearGradient id="p" x1="0" y1="0" x2="0" y2="1"><stop stop-color="#1C9A6C"/><stop offset="1" stop-color="#075F4C"/></linearGradient></defs><path d="${star(32, 32, 30, 25, 14, 3)}" fill="url(#p)" stroke="url(#r)" stroke-width="2" stroke-linejoin="round"/>`);

// A ring that turns inside a busy button, drawn white to be tinted.
round('turning', 24, '<g fill="none" stroke="#fff" stroke-width="3" stroke-linecap="round"><circle cx="12" cy="12" r="8" stroke-opacity=".35"/><path d="M12 4A8 8 0 0 1 20 12"/></g>');

// Eight pearls that fade towards the last; the client turns them.
round('loader', 48, Array.from({ length: 8 }, (_, i) => {
  // Starts at the right and goes clockwise in steps of 45 degrees, because y grows downwards. The
  // radius rises from 1.6 to 4.54; with the circle's 18 that makes 22.54, inside the 24 there are.
  const angle = i * Math.PI / 4, size = 1.6 + i * 0.42;
  // The first pearl is the faintest at 0.25, and the last reaches 1.00.
  return `<circle cx="${(24 + 18 * Math.cos(angle)).toFixed(2)}" cy="${(24 + 18 * Math.sin(angle)).toFixed(2)}" r="${size.toFixed(2)}" fill="#FFE3A4" fill-opacity="${(0.25 + i * 0.107).toFixed(2)}"/>`;
}).join(''));
