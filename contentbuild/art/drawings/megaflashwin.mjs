// The storm behind the games that only lightning opens.
import { polygon, smooth } from './enamel.mjs';
import { chances, stage } from './stage.mjs';

stage('megaflashwin/storm', 780, 300, s => {
  // Serves the clouds first and the rain after them.
  const chance = chances(5);
  s.add(s.rect(0, 0, 780, 300, s.fade(['#1A1050', '#3A2A98 55%', '#6A4AC8'])), s.light(390, 120, 420, 220, '#B48CFF', 0.55));
  // Lightning, brightest where it leaves the clouds.
  for (const [x, k, glow] of [[120, 0.9, 0.5], [664, 1.15, 0.7]]) {
    // Points are offsets from x and 130, scaled by k. The tip at -40 96 of the first bolt, with
    // 0.9, falls on 84 216.4.
    const bolt = [[0, -120], [-34, 0], [-8, 0], [-40, 96], [40, -24], [10, -24], [38, -120]].map(([a, b]) => [x + a * k, 130 + b * k]);
    s.add(s.light(x, 120, 130, 170, '#FFE9A0', glow));
    s.figure({ contour: 6, wire: 2.4 }, f => f.enamel(polygon(bolt, 3), 'lemon', { shade: 8, light: 5 }));
  }
  for (const [y, ink, opacity] of [[12, ['#8A74DC', '#4A37A0', '#2A1C6C'], 0.85], [-14, ['#6E5AC4', '#36268A', '#1C1256'], 1]]) s.figure({ contour: 0, wire: 0, opacity }, f => {
    // Odd puffs vary four times as much as even ones, from -16 to 32 against -4 to 8, which makes
    // the lower edge of the cloud uneven.
    const puffs = Array.from({ length: 15 }, (_, i) => [-30 + i * 60, y + 44 + chance(-10, 20) * (i % 2 ? 1.6 : 0.4)]);
    // The outline runs along the top from left to right, so the puffs must come back from right to
    // left, or it would cross itself.
    f.enamel(smooth([[-60, -40, 1], [840, -40, 1], ...puffs.reverse()]), ink, { shade: 22, light: 0 });
  });
  s.add(...Array.from({ length: 60 }, () => { const x = chance(0, 800), y = chance(60, 290), l = chance(10, 24); return `<path d="M${x.toFixed(0)} ${y.toFixed(0)}l${(-l * 0.36).toFixed(1)} ${l.toFixed(1)}" stroke="#CFE0FF" stroke-opacity="${chance(0.15, 0.45).toFixed(2)}" stroke-width="2" stroke-linecap="round"/>`; }));
  // Added after the rain, so the lowest 100 units darken the drops as well.
  s.add(s.rect(0, 200, 780, 100, s.fade(['#1A104000', '#1A1040E0'])));
});
