// The pearl divers' league: their board hangs in the deep, and the winners' prizes stand on the columns of a sunken temple.
import { box, circle, smooth } from './enamel.mjs';
import { dice, paint } from './goldsmith.mjs';

/**
 * Returns text, so sums have to be finished before it is called.
 */
const n = v => v.toFixed(1);

const bubbles = (p, roll, count, width, height, most) => {
  for (let i = 0; i < count; i++) {
    // Takes three values from the shared roll for each bubble: two for its place and one for a
    // radius between 2 and most.
    const x = roll(0, width), y = roll(0, height), r = roll(2, most);
    // The glint sits up and to the left by 0.35 of the radius: for a radius of 10 it is 3.5 away
    // on both axes and 2.2 in size.
    p.add(`<circle cx="${n(x)}" cy="${n(y)}" r="${n(r)}" fill="#D8FFF4" fill-opacity=".1" stroke="#E9FFFA" stroke-opacity=".5" stroke-width="1.3"/><circle cx="${n(x - r * 0.35)}" cy="${n(y - r * 0.35)}" r="${n(r * 0.22)}" fill="#fff" opacity=".8"/>`);
  }
};

const beams = (p, roll, width, height, count) => {
  for (let i = 0; i < count; i++) {
    // Each beam has an equal share of the width and starts a fifth into it: six on 420 start at
    // 14, 84 and so on, and are 14 to 35 wide at the top.
    const x = (i + 0.2) * width / count, w = width / count * roll(0.2, 0.5), lean = roll(-0.5, 0.5) * width / count;
    // Starts at -10, above the picture, so that no upper edge shows. The foot is 3.4 times as wide
    // as the top, moved by lean, and the colour has faded out by then.
    p.fill(`M${n(x)} -10H${n(x + w)}L${n(x + w * 2.4 + lean)} ${height}H${n(x - w + lean)}Z`, ['#EFFFF8', '#EFFFF800'], { opacity: 0.13 });
  }
};

// Beside the game: down to the sea's floor, where the pearls lie.
paint('orvantaleague/deep', 420, 1094, p => {
  // Feeds the beams first and the bubbles last.
  const roll = dice(7);
  p.fill('M0 0H420V1094H0Z', ['#3FC6B4', '#12839A 16%', '#0A4A78 50%', '#061A3C']);
  p.glow(210, -30, 330, '#E9FFF0', 0.6, 230);
  beams(p, roll, 420, 900, 6);
  // The rock's outline starts at -20, and that of the other side at 440, so their outer edges lie
  // beyond the 420 of the picture.
  p.fill(smooth([[-20, 1094, 1], [-20, 560, 1], [26, 610], [20, 740], [58, 850], [50, 960], [130, 1040], [210, 1094, 1]]), ['#0C3F68', '#05203E']);
  p.fill(smooth([[440, 1094, 1], [440, 640, 1], [400, 700], [404, 800], [366, 900], [372, 980], [300, 1050], [230, 1094, 1]]), ['#0C3F68', '#05203E']);
  p.fill('M0 1030Q110 1000 210 1022T420 1012V1094H0Z', ['#6FA8B4', '#24557A 50%', '#123458']);
  for (const [x, y, r] of [[120, 1040, 13], [150, 1052, 16], [182, 1044, 12], [262, 1050, 15], [290, 1042, 11]])
    p.enamel(circle(x, y, r), ['#FFFFFF', '#F6E6EE', '#B48AC0'], { round: true, wire: 1.8, shade: 5, light: 2 });
  bubbles(p, roll, 22, 420, 980, 9);
}, { contour: 4 });

// Lines of the board: a diver's, the player's own, and a goal's.
const plate = (name, ink, edge) => paint(`orvantaleague/${name}`, 80, 54, p => {
  p.fill(box(1, 1, 78, 52, 17), ink);
  // Lies half a unit further in than the fill, with a radius smaller by the same half, so both
  // outlines stay concentric.
  p.line(box(1.5, 1.5, 77, 51, 16.5), edge, 2, 0.9);
  p.line('M18 4H62', '#FFFFFF', 1.5, 0.45);
});
plate('row', ['#0E4C74E8', '#07284EF0'], '#5FB4C8');
// The player's own line is opaque, while the other two carry an alpha and let the deep show
// through.
plate('own', ['#2A86A4', '#0E4A74'], '#FFD467');
plate('goal', ['#8A2F62F0', '#4A1446F0'], '#F6A0B8');

// What sweeps over the board when somebody gets another place.
paint('orvantaleague/current', 280, 700, p => {
  const roll = dice(19);
  for (let i = 0; i < 9; i++) {
    const x = roll(10, 250), y = roll(20, 330), h = roll(180, 340), w = roll(5, 16);
    // A leaf between two curves. A quadratic curve reaches only half way to its control point, so
    // w on either side makes a leaf w wide in all. Both ends fade out.
    p.fill(`M${n(x)} ${n(y)}Q${n(x + w)} ${n(y + h / 2)} ${n(x)} ${n(y + h)}Q${n(x - w)} ${n(y + h / 2)} ${n(x)} ${n(y)}Z`, ['#E9FFFA00', '#E9FFFA 50%', '#E9FFFA00'], { opacity: 0.35 });
  }
  bubbles(p, roll, 60, 280, 690, 11);
});

// The sunken temple.
paint('orvantaleague/temple', 1680, 720, p => {
  const roll = dice(23);
  p.fill('M0 0H1680V720H0Z', ['#49CDB6', '#148A9C 24%', '#0B4F7C 60%', '#072348']);
  p.glow(840, 60, 760, '#FFF3CE', 0.6, 480);
  beams(p, roll, 1680, 720, 10);
  // The far columns stand behind the floor: they run down to 720, and the sand painted later hides
  // their feet.
  for (const [x, y, w] of [[250, 250, 46], [350, 330, 46], [1290, 300, 46], [1400, 220, 46]]) {
    p.fill(`M${x} ${y}H${x + w}V720H${x}Z`, ['#1B6A8C', '#0C3C64'], { opacity: 0.75 });
    // The capital juts out 12 on both sides and is 14 high.
    p.fill(`M${x - 12} ${y - 14}H${x + w + 12}V${y}H${x - 12}Z`, ['#2A7E9C', '#17587C'], { opacity: 0.75 });
  }
  // Rests at 236 on the capital of the first column. The second one's begins only at 316, so a gap
  // of 80 stays open there.
  p.fill('M224 218L318 182L420 204L412 236H224Z', ['#2A7E9C', '#17587C'], { opacity: 0.75 });
  p.fill('M0 640Q300 590 620 636T1240 628T1680 600V720H0Z', ['#6FA8B4', '#2F6284 40%', '#153A5E']);
  bubbles(p, roll, 44, 1680, 640, 10);
});

paint('orvantaleague/column', 190, 400, p => {
  p.piece(() => {
    // The shaft runs to 420 in a picture of 400, so its lower outline falls outside and the column
    // seems to go on. The slab after it covers the shaft's top edge.
    p.enamel(box(26, 40, 138, 380, 4), ['#6CB2C0', '#2C6A8C', '#12375E'], { wire: 2, shade: 16, light: 3 });
    p.enamel(box(6, 8, 178, 34, 10), ['#F6E6C0', '#C79A5A', '#6E4424'], { wire: 2.4, shade: 8, light: 3 });
  });
  // The grooves stand at 51 to 139 in steps of 22, even about the shaft's middle at 95, and begin
  // at 52, below the slab.
  for (const x of [44, 66, 88, 110, 132]) p.line(`M${x + 7} 52V400`, '#0A2A4C', 3, 0.35);
}, { contour: 6 });
