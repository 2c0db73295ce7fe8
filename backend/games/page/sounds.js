// All sounds are made of a few plucked notes when the page opens, and played by audio elements. The surrounding program
// sets their volume; a page that opens without sound can be turned up later.

const RATE = 22050;

/** In Hertz. The client's own sounds are around F major, too: they are heard above the game's. */
const F3 = 174.61;

/**
 * One note: start and length in seconds, pitch in half-tones above F3, loudness, and how bright it sounds. Wins and tune are as loud
 * as those of the client, so that nobody reaches for the volume on his way from the lobby to a game.
 */
const SOUNDS = {
  press: [[0, .12, 7, .5, .4]],
  stop: [[0, .16, -12, .6, .2], [0, .05, 19, .12, .9]],
  small: [[0, .4, 12, .3, .3]],
  win: [[0, .5, 19, .18, .5], [.09, .5, 24, .18, .5], [.18, .8, 28, .2, .5]],
  big: [0, 4, 7, 12, 16, 19, 24].flatMap((pitch, i) => [[i * .11, 1.4, pitch, .15, .6], [i * .11, 1.4, pitch + 12, .07, .6]]),
};

/** A bass note, and what is played above it. */
const F = [-12, 0, 4, 7, 11], Dm = [-15, -3, 0, 4, 7], Bb = [-7, -7, -3, 0, 4], C = [-17, -5, -1, 2, 5], Gm = [-10, -3, 0, 2, 5], Am = [-8, -5, -1, 2, 4];
const PHRASES = [[F, Dm, Bb, C, F, Dm, Gm, C], [Am, Dm, Gm, C, Am, Dm, Bb, C], [Bb, F, Gm, Dm, Bb, F, Gm, C], [Dm, Am, Bb, F, Dm, Gm, Bb, C]];
const FIGURES = [[0, 2, 1, 3], [3, 1, 2, 0], [0, 1, 3], [2, 3, 1, 0], [1, 3, 2]];

export function loadSounds({ sound, music, game }) {
  const players = Object.fromEntries(Object.entries(SOUNDS).map(([name, notes]) => [name, player(notes, undefined, sound)]));
  const tune = player(...melody([...game].reduce((sum, letter) => sum + letter.charCodeAt(0), 0)), music);
  tune.loop = tune.autoplay = true;
  // Some browsers let a page play by itself only once somebody has touched it.
  addEventListener("pointerdown", () => tune.play().catch(() => {}), { once: true });
  return name => {
    players[name].currentTime = 0;
    players[name].play().catch(() => {});
  };
}

/** About a minute of calm bars and its length: a bass note, a broken chord, and in every other phrase a voice above. Each game has a pace and an order of its own. */
function melody(kind) {
  const beat = .46 + kind % 5 * .025, bar = 4 * beat;
  const notes = PHRASES.flatMap((_, i) => {
    const phrase = PHRASES[(i + kind) % 4];
    return phrase.flatMap(([bass, ...chord], k) => {
      const at = (i * 8 + k) * bar, figure = FIGURES[(i + (k >> 2) + (kind >> 2)) % 5];
      const voice = i % 2 && k % 4 !== 3 ? [[at + (k % 2 ? beat : 0), 2.4, chord[(k + kind) % 4] + 24, .028, .2]] : [];
      return [[at, 2.6, bass, .11, .15], ...figure.map((note, n) => [at + n * beat, 1.8, chord[note] + 12, .045, .35]), ...voice];
    });
  });
  return [notes, 32 * bar];
}

/** An audio element at once, and its sound as soon as the game shows. */
function player(notes, length, isOn) {
  const audio = document.body.appendChild(new Audio());
  audio.volume = isOn ? 1 : 0;
  setTimeout(() => { audio.src = URL.createObjectURL(wav(mix(notes, length))); }, 300);
  return audio;
}

function mix(notes, length = Math.max(...notes.map(([start, duration]) => start + duration))) {
  const samples = new Float32Array(Math.ceil(length * RATE)), known = {};
  for (const [start, ...sound] of notes) {
    const first = Math.round(start * RATE);
    // What rings on at the end belongs to the beginning of the loop.
    (known[sound] ??= pluck(...sound)).forEach((value, i) => { samples[(first + i) % samples.length] += value; });
  }
  return samples;
}

function pluck(duration, pitch, loudness, brightness) {
  const step = 2 * Math.PI * F3 * 2 ** (pitch / 12) / RATE, count = Math.round(duration * RATE);
  return Float32Array.from({ length: count }, (_, i) => {
    const fade = Math.min(1, i / 60) * Math.exp(-5 * i / count) * (1 - i / count);
    return loudness * fade * (Math.sin(step * i) + brightness * Math.exp(-12 * i / count) * (Math.sin(2 * step * i) + .5 * Math.sin(4 * step * i)));
  });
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
