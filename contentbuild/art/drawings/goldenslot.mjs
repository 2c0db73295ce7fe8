// What lies below the icon of a golden game: a sun of gold leaf whose tips look out behind the round picture.
import { circle, star } from './enamel.mjs';
import { around, paint } from './goldsmith.mjs';

paint('goldenslot/underlay', 264, 264, p => {
  p.glow(132, 132, 130, '#FFE39A', 0.95, 130);
  p.piece(() => p.enamel(star(132, 132, 124, 111, 36, 3), ['#FFF6C8', '#F8BD4A', '#A65C14'], { wire: 2.4, shade: 10, light: 4 }));
  for (let i = 0; i < 12; i++) {
    const [x, y] = around(132, 132, 114, i * 30 + 15);
    p.enamel(circle(x, y, 3.6), 'ivory', { round: true, wire: 1, shade: 1.5, light: 1, contour: false });
  }
}, { contour: 5 });
