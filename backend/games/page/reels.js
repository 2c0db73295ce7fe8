// Draws the five reels on one canvas and gives them weight: they draw back, rush, and swing into place.

const REELS = 5, ROWS = 3;
const DRAW_BACK = 130;          // ms before the reels let go
const DRAWN_BACK = .22;         // symbols
const FIRST_STOP = 850, NEXT_STOP = 210, NEXT_START = 40;
const SWING = { speed: 5, rate: 26, damping: 12 };

const ease = u => 1 - (1 - u) ** 2;

export class Reels {
  #canvas; #context; #pictures = []; #smears = []; #glow; #spins = []; #picture = []; #shown = null; #frame = 0;

  constructor(canvas) {
    this.#canvas = canvas;
    this.#context = canvas.getContext("2d");
  }

  /** Loads the symbols. */
  async load(addresses, picture) {
    this.#picture = picture;
    const images = await Promise.all(addresses.map(async address => {
      const image = new Image();
      image.src = address;
      await image.decode();
      return image;
    }));
    const resize = () => {
      const scale = Math.min(devicePixelRatio, 2);
      this.#canvas.width = Math.round(this.#canvas.clientWidth * scale);
      this.#canvas.height = Math.round(this.#canvas.clientHeight * scale);
      const size = Math.round(this.#canvas.height / ROWS * .86);
      this.#pictures = images.map(image => paint(size, size, c => c.drawImage(image, 0, 0, size, size)));
      this.#smears = this.#pictures.map(symbol => paint(size, size * 1.5, c => {
        c.globalAlpha = .07;
        for (let i = 0; i < 32; i++) c.drawImage(symbol, 0, i * size / 64);
      }));
      this.#glow = paint(size * 1.5, size * 1.5, c => {
        const light = c.createRadialGradient(size * .75, size * .75, 0, size * .75, size * .75, size * .75);
        light.addColorStop(0, "#ffd070b0");
        light.addColorStop(.55, "#ffa03c48");
        light.addColorStop(1, "#ffbe5000");
        c.fillStyle = light;
        c.fillRect(0, 0, size * 1.5, size * 1.5);
      });
      this.#draw(performance.now());
    };
    new ResizeObserver(resize).observe(this.#canvas);
    resize();
  }

  /** Lets the reels go, before anybody knows where they will stop. */
  start() {
    this.#shown = null;
    const start = performance.now();
    this.#spins = Array.from({ length: REELS }, (_, reel) => {
      const distance = 14 + reel * 5, release = start + reel * NEXT_START + DRAW_BACK;
      const time = FIRST_STOP + reel * (NEXT_STOP - NEXT_START), path = distance + DRAWN_BACK;
      const steady = SWING.speed * time / 1000 / path; // the share of the way covered at the speed of arrival
      // From below upwards: a symbol below the window, the three in it, and above them what is still to come.
      const strip = [this.#any(), ...this.#column(this.#picture, reel)];
      return { strip, distance, release, time, path, steady, speed: path * (2 - steady) / time, rolled: 0, brake: Infinity, stop: Infinity, stopped: false };
    });
    this.#animate(() => this.#spins.length > 0 && performance.now() < this.#spins[REELS - 1].stop + 400);
  }

  /** Stops the reels at a picture; ends when the last one has hit its stop. */
  land(picture, onStop) {
    const now = performance.now();
    for (const [reel, spin] of this.#spins.entries()) {
      // Only a whole number of symbols can go by before a reel brakes.
      spin.rolled = Math.ceil(Math.max(0, now + reel * NEXT_START - spin.release) * spin.speed);
      spin.brake = spin.release + spin.rolled / spin.speed;
      spin.stop = spin.brake + spin.time;
      this.#column(picture, reel).forEach((symbol, i) => {
        this.#symbol(spin, spin.rolled + spin.distance + i + 1);
        spin.strip[spin.rolled + spin.distance + i + 1] = symbol;
      });
    }
    this.#picture = picture;
    return new Promise(done => {
      const step = () => {
        const now = performance.now();
        for (const [reel, spin] of this.#spins.entries()) {
          if (spin.stopped || now < spin.stop) continue;
          spin.stopped = true;
          onStop(reel);
          if (reel === REELS - 1) return done();
        }
        requestAnimationFrame(step);
      };
      step();
    });
  }

  /** What shows now. */
  get picture() { return this.#picture; }

  #any() { return Math.floor(Math.random() * this.#pictures.length); }
  #column(picture, reel) { return picture.slice(reel * ROWS, reel * ROWS + ROWS).reverse(); }

  #symbol(spin, place) {
    while (spin.strip.length <= place) spin.strip.push(this.#any());
    return spin.strip[place];
  }

  /** Lights up winning lines, or only marks them; each is a list of [reel, row] and how many reels it won. */
  show(lines, isQuiet) {
    const start = performance.now();
    this.#shown = { lines, start, isQuiet };
    this.#animate(now => now < start + 500);
  }

  #animate(goesOn) {
    const frame = ++this.#frame; // a newer animation takes over
    const step = () => {
      if (frame !== this.#frame) return;
      const now = performance.now();
      this.#draw(now);
      if (goesOn(now)) requestAnimationFrame(step);
      else if (this.#spins.every(spin => spin.stopped)) { this.#spins = []; this.#draw(now); }
    };
    requestAnimationFrame(step);
  }

  #draw(now) {
    const context = this.#context, { width, height } = this.#canvas;
    const gap = width * .008, reelWidth = (width - gap * (REELS - 1)) / REELS, cell = height / ROWS;
    const colours = getComputedStyle(document.body);
    context.clearRect(0, 0, width, height);
    const centre = ([reel, row]) => [reel * (reelWidth + gap) + reelWidth / 2, row * cell + cell / 2];

    for (let reel = 0; reel < REELS; reel++) {
      const left = reel * (reelWidth + gap);
      const round = context.createLinearGradient(left, 0, left + reelWidth, 0);
      round.addColorStop(0, colours.getPropertyValue("--dark"));
      round.addColorStop(.5, colours.getPropertyValue("--middle"));
      round.addColorStop(1, colours.getPropertyValue("--dark"));
      context.save();
      context.beginPath();
      context.roundRect(left, 0, reelWidth, height, cell * .08);
      context.clip();
      context.fillStyle = round;
      context.fillRect(left, 0, reelWidth, height);
      this.#drawReel(now, reel, left + reelWidth / 2, cell);
      const shade = context.createLinearGradient(0, 0, 0, height);
      for (const [at, alpha] of [[0, .6], [.09, 0], [.91, 0], [1, .6]]) shade.addColorStop(at, `rgba(6, 2, 20, ${alpha})`);
      context.fillStyle = shade;
      context.fillRect(left, 0, reelWidth, height);
      context.restore();
    }
    if (this.#shown?.lines.length) this.#drawWins(now, centre, cell);
  }

  #drawReel(now, reel, x, cell) {
    const spin = this.#spins[reel];
    if (!spin) {
      for (let row = 0; row < ROWS; row++) this.#put(this.#pictures[this.#picture[reel * ROWS + row]], x, (row + .5) * cell);
      return;
    }
    const { position, fast } = place(spin, now);
    const whole = Math.ceil(position);
    for (let row = 0; row <= ROWS; row++) {
      const symbol = this.#symbol(spin, whole + ROWS - row);
      this.#put((fast ? this.#smears : this.#pictures)[symbol], x, (row + position - whole + .5) * cell);
    }
  }

  #drawWins(now, centre, cell) {
    const { lines, start, isQuiet } = this.#shown, context = this.#context;
    const swell = isQuiet ? 0 : Math.sin(Math.min(1, (now - start) / 500) * Math.PI) * .14;
    const winners = new Map(lines.flatMap(line => line.cells.slice(0, line.count).map(place => [String(place), place])));
    context.fillStyle = `rgba(8, 3, 26, ${isQuiet ? .28 : .5})`;
    context.fillRect(0, 0, this.#canvas.width, this.#canvas.height);
    for (const line of lines) {
      context.beginPath();
      line.cells.slice(0, line.count).forEach(place => context.lineTo(...centre(place)));
      context.lineJoin = context.lineCap = "round";
      for (const [colour, size] of [["#8A4A12", .1], ["#FFD467", .065], ["#FFF3C6", .02]].slice(isQuiet ? 2 : 0)) {
        context.strokeStyle = colour;
        context.lineWidth = cell * size;
        context.stroke();
      }
    }
    context.globalCompositeOperation = "lighter";
    if (!isQuiet) for (const place of winners.values()) this.#put(this.#glow, ...centre(place));
    context.globalCompositeOperation = "source-over";
    for (const place of winners.values()) {
      const symbol = this.#picture[place[0] * ROWS + place[1]];
      this.#put(this.#pictures[symbol], ...centre(place), 1.06 + swell);
    }
  }

  #put(picture, x, y, scale = 1) {
    const width = picture.width * scale, height = picture.height * scale;
    this.#context.drawImage(picture, x - width / 2, y - height / 2, width, height);
  }
}

/** How many symbols a reel has moved by now: back a little, on with a rush for as long as it must, past its stop and back. */
function place({ release, speed, rolled, brake, stop, time, distance, path, steady }, now) {
  if (now < release) return { position: -DRAWN_BACK * ease(Math.max(0, now - release + DRAW_BACK) / DRAW_BACK), fast: false };
  if (now < brake) return { position: speed * (now - release) - DRAWN_BACK, fast: true };
  if (now >= stop) {
    const after = (now - stop) / 1000, { speed, rate, damping } = SWING;
    return { position: rolled + distance + speed / rate * Math.exp(-damping * after) * Math.sin(rate * after), fast: false };
  }
  const u = (now - brake) / time;
  return { position: rolled + path * (steady * u + (1 - steady) * ease(u)) - DRAWN_BACK, fast: u < .72 };
}

/** Turns something into pixels once, since vectors are slow to draw. */
export function paint(width, height, draw) {
  const canvas = new OffscreenCanvas(Math.ceil(width), Math.ceil(height));
  draw(canvas.getContext("2d"));
  return canvas;
}
