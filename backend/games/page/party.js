// Large wins: the sum grows over the reels while confetti falls and a ripple runs out.

const SIZES = {
  big: { time: 1400, pieces: 50 },
  huge: { time: 2200, pieces: 110 },
  jackpot: { time: 3200, pieces: 180 },
};

export async function celebrate(size, title, chips, format) {
  const { time, pieces } = SIZES[size], party = document.getElementById("party");
  party.querySelector("strong").textContent = title;
  party.hidden = false;
  const calm = matchMedia("(prefers-reduced-motion: reduce)").matches;
  await Promise.all([countUp(party.querySelector("b"), chips, time * .6, format), calm ? null : throwConfetti(pieces, time)]);
  party.hidden = true;
}

export const countUp = (node, chips, duration, format) =>
  animate(duration, u => { node.textContent = format(Math.round(chips * (1 - (1 - u) ** 3))); });

async function throwConfetti(count, time) {
  const canvas = document.getElementById("confetti"), context = canvas.getContext("2d");
  const width = canvas.width = canvas.clientWidth, height = canvas.height = canvas.clientHeight;
  const pieces = Array.from({ length: count }, (_, i) => {
    const angle = Math.PI * (1 + Math.random()), speed = height * (.5 + Math.random());
    return {
      x: Math.cos(angle) * speed * .9, y: Math.sin(angle) * speed, turn: Math.random() * 12 - 6,
      size: height * (.012 + Math.random() * .012), colour: i % 2 ? "#FFD467" : "#F4709A",
    };
  });
  await animate(time, u => {
    const seconds = u * time / 1000;
    context.clearRect(0, 0, width, height);
    context.globalAlpha = Math.min(1, 4 * (1 - u));
    context.strokeStyle = `rgba(255, 225, 150, ${Math.max(0, .7 - u)})`;
    context.lineWidth = height * .008;
    context.beginPath();
    context.arc(width / 2, height * .42, u * width * .6, 0, 7);
    context.stroke();
    for (const { x, y, turn, size, colour } of pieces) {
      context.setTransform(1, 0, 0, 1, width / 2 + x * seconds, height * .45 + y * seconds + height * .9 * seconds ** 2);
      context.rotate(turn * seconds);
      context.fillStyle = colour;
      context.fillRect(-size / 2, -size / 3, size, size * .66 * Math.cos(turn * seconds * 2));
    }
    context.resetTransform();
  });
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
