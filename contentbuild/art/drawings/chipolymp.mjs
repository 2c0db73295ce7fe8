// The stairs to the gods: a mountain above the clouds at night, and steps of marble.
import { box, flat, polygon } from './enamel.mjs';
import { chances, stage } from './stage.mjs';

const here = 'chipolymp/';

// Its middle is the middle of the screen; the peak glows behind the temple.
stage(here + 'mountain', 1680, 960, s => {
  const chance = chances(7);
  s.add(s.rect(0, 0, 1680, 960, s.fade(['#0B0A2E', '#1D2A72 46%', '#4B5FC4 78%', '#8FA4F0'])));
  for (let i = 0; i < 90; i++) s.add(`<circle cx="${chance(0, 1680).toFixed(0)}" cy="${chance(0, 520).toFixed(0)}" r="${chance(0.6, 2.2).toFixed(1)}" fill="#FFF3C6" opacity="${chance(0.3, 0.9).toFixed(2)}"/>`);
  s.add(s.light(840, 190, 520, 330, '#FFE27A', 0.55));
  for (const [x, peak, wide, light, dark] of [[260, 470, 420, '#3A4A9E', '#26337C'], [1440, 430, 460, '#3A4A9E', '#26337C'], [840, 130, 900, '#52479E', '#2C2468']]) {
    s.add(flat(polygon([[x, peak], [x + wide, 960], [x - wide, 960]]), light));
    s.add(flat(polygon([[x, peak], [x + wide, 960], [x + wide * 0.2, 960], [x + wide * 0.1, peak + 330], [x - wide * 0.05, peak + 170]]), dark));
    s.add(flat(polygon([[x, peak], [x + wide * 0.16, peak + 150], [x + wide * 0.06, peak + 122], [x, peak + 176], [x - wide * 0.07, peak + 128], [x - wide * 0.16, peak + 150]]), '#DDE4FF', 0.5));
  }
  for (let i = 0; i < 46; i++) s.add(s.light(chance(-60, 1740), chance(820, 980), chance(90, 210), chance(34, 70), '#DDE4FF', chance(0.25, 0.55)));
});

// A step: ahead, the present one, and one that was climbed. The edges keep their size when it is stretched.
for (const [name, ink] of [['ahead', ['#5D6BC0', '#34408C', '#1B2258']], ['now', 'gold'], ['climbed', 'ivory']])
  stage(here + 'step-' + name, 120, 56, s => s.figure({ x: 60, y: 28, contour: 3, wire: 2 }, f => f.enamel(box(-56, -24, 112, 48, 9), ink, { shade: 7, light: 3 })));
