// A small stage after the show: red curtains, footlights, and a beam on whoever bows.
import { circle } from './enamel.mjs';
import { stage } from './stage.mjs';

const width = 640, height = 230, middle = width / 2;
stage('ratebox/stage', width, height, s => {
  s.add(s.rect(0, 0, width, height, s.fade(['#3A0E3E', '#5A1646 60%', '#2A0C38'])));
  for (let x = -10; x < width; x += 46) s.add(s.rect(x, 0, 46, 176, s.fade(['#7A1A50', '#4A1040 55%', '#6A1748'], '0 0 1 0')));
  // The last two digits of these colours are opacity: the beam falls from about half at the top to
  // 12 percent at the stage.
  s.add(s.path(`M${middle - 40} 0L${middle + 40} 0L${middle + 170} 190H${middle - 170}Z`, s.fade(['#FFF3C680', '#FFF3C61E'])));
  s.add(s.rect(0, 168, width, 62, s.fade(['#C07A58', '#7E4238 30%', '#2A1244'])));
  // The far end of a board lies at 0.62 of its distance from the middle: the one at 10 in front
  // stands at about 128 behind. The range runs beyond the picture so that the back corners are
  // filled too.
  for (let x = -300; x < 1000; x += 62) s.add(`<path d="M${middle + (x - middle) * 0.62} 168L${x} 230" stroke="#2A1030" stroke-opacity=".5" stroke-width="1.8"/>`);
  s.add(s.light(middle, 188, 190, 24, '#FFE9B0', 0.85));
  for (const side of [-1, 1]) {
    // at measures from the middle, so side mirrors the curtain. The last number in folds is only
    // the end of the third strip, which is why slice leaves it out as a start.
    const at = x => middle + side * x, folds = [320, 286, 254, 226];
    s.figure({ contour: 5, wire: 0 }, f => folds.slice(0, -1).forEach((from, i) => f.enamel(
      `M${at(from + 8)} -8L${at(folds[i + 1] - 6)} -8Q${at(folds[i + 1] + 2)} 96 ${at(folds[i + 1] + 18 + i * 6)} 186L${at(from + 10)} 186Z`, 'ruby', { shade: 12, light: 3 })));
    s.figure({ contour: 4 }, f => f.wire(`M${at(326)} 118Q${at(276)} 138 ${at(238)} 116`, 6, { contour: true }));
  }
  s.figure({ contour: 5, wire: 2.5 }, f => {
    for (let x = 0; x < 8; x++) f.enamel(`M${x * 80} -10H${x * 80 + 80}V16Q${x * 80 + 40} 48 ${x * 80} 16Z`, 'ruby', { shade: 12 });
  });
  for (let x = 70; x < width - 40; x += 62.5) {
    s.add(s.light(x, 206, 34, 30, '#FFD27A', 0.7));
    s.figure({ contour: 4, wire: 2 }, f => f.enamel(circle(x, 212, 8), ['#FFFFFF', '#FFF1C0', '#F6C158'], { round: true }));
  }
  s.add(s.rect(0, 196, width, 34, s.fade(['#20134800 10%', '#201348'])));
});
