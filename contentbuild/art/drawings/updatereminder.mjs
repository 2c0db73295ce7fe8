// A harbour at daybreak: the mail steamer has brought something new, and its crane lifts it ashore. The load hangs there as an object of its own.
import { box, circle, polygon } from './enamel.mjs';
import { chances, stage } from './stage.mjs';

const width = 640, height = 250;
stage('update-reminder/harbour', width, height, s => {
  const chance = chances(23), sea = 152;
  s.add(s.rect(0, 0, width, sea, s.fade(['#2A1B66', '#8A4A9C 52%', '#F08A7A 84%', '#FFC98A'])));
  s.add(s.light(170, sea, 300, 150, '#FFE2A0', 0.9), `<circle cx="170" cy="${sea - 8}" r="40" fill="${s.glow(['#FFFFFF', '#FFF0BE 55%', '#FFC56A'], '.4 .3 .8')}"/>`);
  for (const [x, y, w] of [[60, 60, 120], [300, 38, 150], [250, 92, 90], [470, 80, 130]]) s.add(`<rect x="${x}" y="${y}" width="${w}" height="9" rx="4.5" fill="#FFD9C4" opacity=".28"/>`);
  // The water starts 1 unit above the horizon and is 1 taller, so no seam shows at 152 and it
  // still ends at the lower edge.
  s.add(s.path(`M0 ${sea}V130Q70 118 130 134T300 ${sea}Z`, '#6A3A86'), s.rect(0, sea - 1, width, height - sea + 1, s.fade(['#A85C92', '#4A2E7E 40%', '#17103E'])));
  for (let i = 0; i < 48; i++) {
    // The glints lie around 170, under the sun, and spread with their distance from the horizon:
    // up to about 52 to either side at 156 and about 219 at 244, which draws the path of light
    // towards the viewer.
    const y = sea + 4 + chance(0, 88), half = chance(5, 18), x = 170 + chance(-1, 1) * (44 + (y - sea) * 1.9);
    s.add(`<path d="M${(x - half).toFixed(1)} ${y.toFixed(1)}H${(x + half).toFixed(1)}" stroke="#FFE2B0" stroke-opacity="${chance(0.2, 0.7).toFixed(2)}" stroke-width="1.8" stroke-linecap="round"/>`);
  }
  // The steamer lies at the right; its crane reaches over the middle.
  s.add(s.light(520, 206, 190, 18, '#0B0628', 0.7));
  // Inside this figure coordinates count from 420, 60. The hull's right end at 240 thus lies at
  // 660, beyond the 640 of the picture, and the crane's tip at -78, -36 comes to 342, 24, near the
  // middle.
  s.figure({ x: 420, y: 60, contour: 6, wire: 2.5 }, f => {
    f.enamel(box(92, 22, 30, 52, 5), 'ruby', { over: '<rect x="88" y="34" width="40" height="10" fill="#FFF1D6"/>' });
    f.enamel(box(44, 66, 118, 36, 8), 'ivory', { over: [60, 84, 108, 132].map(x => `<circle cx="${x + 6}" cy="85" r="6.5" fill="#2B1C5C" stroke="#F6C158" stroke-width="2"/>`).join('') });
    f.enamel(polygon([[-4, 100], [240, 96], [240, 150], [34, 150]], 8), 'sapphire', { over: '<path d="M0 136H240" stroke="#E0284F" stroke-width="16"/><path d="M2 112H240" stroke="#FFF1D6" stroke-width="3"/>' });
    f.wire('M24 100V-20L-78 -36M24 -20L24 -32M24 40L-40 -30', 7, { contour: true });
    f.enamel(circle(24, -22, 8), 'gold');
  });
  for (const [x, y, size] of [[506, 30, 11], [530, 18, 15], [560, 12, 19], [598, 14, 23]]) s.add(`<circle cx="${x}" cy="${y}" r="${size}" fill="#FFE9E0" opacity=".3"/>`);
  // The quay, for whoever waits there.
  s.figure({ contour: 5, wire: 0 }, f => f.enamel(polygon([[-10, 196], [322, 196], [310, 228], [-10, 228]], 4), 'cocoa', { over: '<path d="M0 206H320M0 215H316" stroke="#2A1030" stroke-opacity=".5" stroke-width="1.6"/><path d="M0 198H320" stroke="#FFD9A8" stroke-width="2"/>' }));
  // This shade comes last so that it darkens the feet of quay and hull as well; its first colour
  // is fully transparent.
  s.add(s.rect(0, 196, width, 54, s.fade(['#20134800 20%', '#201348'])));
});
