// Large wins: the sum grows over the reels in a shower of confetti and chips, with turning rays behind the largest.

import { paint } from "./reels.js";

const SIZES = {
  big: { time: 1600, pieces: 70, chips: 0 },
  huge: { time: 2600, pieces: 90, chips: 26 },
  feast: { time: 3400, pieces: 110, chips: 34 },
};
const FALL = 2.1; // page heights per second, each second

export const wait = time => new Promise(done => setTimeout(done, time));
const chip = new Image();
chip.src = "art/chip.svg";

export async function celebrate(size, title, chips, format) {
  const { time, ...shower } = SIZES[size], party = document.getElementById("party"), sum = party.querySelector("b");
  party.querySelector("strong").textContent = title;
  party.className = size;
  party.style.setProperty("--time", `${time}ms`);
  party.hidden = false;
  const calm = matchMedia("(prefers-reduced-motion: reduce)").matches;
  if (!calm) throwConfetti(shower, time);
  await countUp(sum, chips, time * .6, format);
  party.classList.add("counted");
  await wait(time * .4);
  party.hidden = true;
}

export const countUp = (node, chips, duration, format) =>
  animate(duration, u => { node.textContent = format(Math.round(chips * (1 - (1 - u) ** 3))); });

/** Confetti comes from both lower corners, as for a new level; chips jump up left and right of the sum. */
async function throwConfetti({ pieces, chips }, time) {
  const canvas = document.getElementById("confetti"), context = canvas.getContext("2d");
  const width = canvas.width = canvas.clientWidth, height = canvas.height = canvas.clientHeight;
  const coin = paint(height * .1, height * .1, c => c.drawImage(chip, 0, 0, height * .1, height * .1));
  const between = (low, high) => low + Math.random() * (high - low);
  const things = Array.from({ length: pieces + chips }, (_, i) => {
    const isChip = i >= pieces, side = i % 2 ? 1 : -1;
    return {
      isChip, start: between(0, time / 2000), spin: between(3, 7) * side,
      x: width / 2 + side * height * (isChip ? between(.5, .8) : 1.05), y: height * 1.05,
      right: side * height * (isChip ? between(-.08, .16) : -between(.15, 1.1)), up: height * between(1.3, 2),
      size: height * (isChip ? between(.07, .1) : between(.022, .034)), colour: i % 4 < 2 ? "#FFD467" : "#F4709A",
    };
  });
  await animate(time, u => {
    context.resetTransform();
    context.clearRect(0, 0, width, height);
    context.globalAlpha = Math.min(1, 5 * (1 - u));
    for (const { isChip, start, spin, x, y, right, up, size, colour } of things) {
      const age = u * time / 1000 - start;
      if (age < 0) continue;
      context.setTransform(1, 0, 0, 1, x + right * age, y - up * age + height * FALL / 2 * age ** 2);
      context.rotate(spin * age * .6);
      context.scale(1, Math.cos(spin * age)); // it tumbles
      if (isChip) context.drawImage(coin, -size / 2, -size / 2, size, size);
      else {
        context.fillStyle = colour;
        context.fillRect(-size / 2, -size / 3, size, size * .66);
      }
    }
  });
  context.resetTransform();
  context.clearRect(0, 0, width, height);
}

async function animate(duration, draw) {
  const start = performance.now();
  for (let u = 0; u < 1;) {
    u = Math.min(1, (performance.now() - start) / duration);
    draw(u);
    await new Promise(requestAnimationFrame);
  }
}
