// All sounds are made of a few plucked notes when the page opens, and played by audio elements. The surrounding program
// sets their volume; a page that opens without sound can be turned up later.

const RATE = 22050;

/** One note: start and length in seconds, pitch in half-tones above A3, loudness, and how bright it sounds. */
const SOUNDS = {
  press: [[0, .12, 3, .5, .4]],
  stop: [[0, .16, -17, .6, .2], [0, .05, 19, .12, .9]],
  win: [[0, .5, 12, .4, .5], [.09, .5, 16, .4, .5], [.18, .8, 19, .45, .5]],
  big: [0, 4, 7, 12, 16, 19, 24].flatMap((pitch, i) => [[i * .11, 1.4, pitch, .32, .6], [i * .11, 1.4, pitch + 12, .14, .6]]),
};

export function loadSounds({ sound, music }) {
  const players = Object.fromEntries(Object.entries(SOUNDS).map(([name, notes]) => [name, player(notes, sound)]));
  const tune = player(melody(), music, 16);
  tune.loop = tune.autoplay = true;
  // Some browsers let a page play by itself only once somebody has touched it.
  addEventListener("pointerdown", () => tune.play().catch(() => {}), { once: true });
  return name => {
    players[name].currentTime = 0;
    players[name].play().catch(() => {});
  };
}

/** Eight calm bars: a bass note each, and a broken chord above it. */
function melody() {
  const chords = [[-12, 0, 4, 7, 11], [-15, -3, 0, 4, 7], [-19, -7, -3, 0, 4], [-17, -5, -1, 2, 7]];
  return Array.from({ length: 8 }, (_, bar) => {
    const [bass, ...notes] = chords[bar % 4];
    const order = bar < 4 ? [0, 2, 1, 3] : [3, 1, 2, 0];
    return [[bar * 2, 2.6, bass, .22, .15], ...order.map((note, i) => [bar * 2 + i * .5, 1.8, notes[note] + 12, .08, .35])];
  }).flat();
}

/** An audio element at once, and its sound as soon as the game shows. */
function player(notes, isOn, length) {
  const audio = document.body.appendChild(new Audio());
  audio.volume = isOn ? 1 : 0;
  setTimeout(() => { audio.src = URL.createObjectURL(wav(mix(notes, length))); }, 300);
  return audio;
}

function mix(notes, length = Math.max(...notes.map(([start, duration]) => start + duration))) {
  const samples = new Float32Array(Math.ceil(length * RATE));
  for (const [start, duration, pitch, loudness, brightness] of notes) {
    const step = 2 * Math.PI * 220 * 2 ** (pitch / 12) / RATE, first = Math.round(start * RATE), count = Math.round(duration * RATE);
    for (let i = 0; i < count; i++) {
      const fade = Math.min(1, i / 60) * Math.exp(-5 * i / count) * (1 - i / count);
      const wave = Math.sin(step * i) + brightness * Math.exp(-12 * i / count) * (Math.sin(2 * step * i) + .5 * Math.sin(4 * step * i));
      samples[(first + i) % samples.length] += loudness * fade * wave; // what rings on at the end belongs to the beginning of the loop
    }
  }
  return samples;
}

function wav(samples) {
  const bytes = new DataView(new ArrayBuffer(44 + samples.length * 2));
  const text = (at, value) => [...value].forEach((letter, i) => bytes.setUint8(at + i, letter.charCodeAt(0)));
  text(0, "RIFF"); bytes.setUint32(4, 36 + samples.length * 2, true); text(8, "WAVEfmt "); bytes.setUint32(16, 16, true);
  bytes.setUint16(20, 1, true); bytes.setUint16(22, 1, true); bytes.setUint32(24, RATE, true); bytes.setUint32(28, RATE * 2, true);
  bytes.setUint16(32, 2, true); bytes.setUint16(34, 16, true); text(36, "data"); bytes.setUint32(40, samples.length * 2, true);
  samples.forEach((value, i) => bytes.setInt16(44 + i * 2, Math.max(-1, Math.min(1, value)) * 32767, true));
  return new Blob([bytes], { type: "audio/wav" });
}
