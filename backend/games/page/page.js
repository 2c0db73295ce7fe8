// The page of every slot game. It shows what the backend has drawn and booked; all it decides is when, and at which of
// the offered bets. Free spins that the player owns come first: the page names those that it shows, so no others are played.

import { Reels } from "./reels.js";
import { loadSounds } from "./sounds.js";
import { celebrate, countUp, wait } from "./party.js";

const TEXTS = {
  en: {
    bet: "Bet", lines: "lines", less: "Smaller bet", more: "Larger bet", spin: "Spin", win: "Win", close: "Close",
    rules: "What pays", explanation: "Three or more of a kind from the left on one of the lines. For your bet:",
    big: "Big win", huge: "Huge win", luck: "Good luck", lost: "No connection, trying again",
    fromJackpot: chips => `Win, ${chips} of it from the jackpot`,
    lowered: "Bet lowered to what you have", poor: "You are out of chips", over: "Please open the game again",
    freeStake: "Free, at a bet of", freeExplanation: "Three or more of a kind from the left on one of the lines. For the bet of your free spins:",
    gift: count => count === 1 ? "1 free spin" : `${count} free spins`, free: (spin, count) => `Free spin ${spin} of ${count}`,
    harvest: count => count === 1 ? "Your free spin won" : `Your ${count} free spins won`, dry: "No luck this time", again: bet => `Your bet again: ${bet}`,
  },
  de: {
    bet: "Einsatz", lines: "Linien", less: "Kleinerer Einsatz", more: "Größerer Einsatz", spin: "Drehen", win: "Gewinn", close: "Schließen",
    rules: "Was gewinnt", explanation: "Drei oder mehr Gleiche von links auf einer der Linien. Für deinen Einsatz:",
    big: "Großer Gewinn", huge: "Riesengewinn", luck: "Viel Glück", lost: "Keine Verbindung, neuer Versuch",
    fromJackpot: chips => `Gewinn, davon ${chips} aus dem Jackpot`,
    lowered: "Einsatz an deine Chips angepasst", poor: "Deine Chips sind alle", over: "Bitte öffne das Spiel noch einmal",
    freeStake: "Gratis, bei Einsatz", freeExplanation: "Drei oder mehr Gleiche von links auf einer der Linien. Für den Einsatz deiner Freispiele:",
    gift: count => count === 1 ? "1 Freispiel" : `${count} Freispiele`, free: (spin, count) => `Freispiel ${spin} von ${count}`,
    harvest: count => count === 1 ? "Dein Freispiel brachte" : `Deine ${count} Freispiele brachten`, dry: "Diesmal kein Glück", again: bet => `Wieder dein Einsatz: ${bet}`,
  },
};

const element = id => document.getElementById(id);
const query = new URLSearchParams(location.search);
const token = query.get("token");
const sounds = loadSounds({ sound: query.get("sound") !== "0", music: query.get("music") !== "0", game: query.get("game") ?? "" });
const reels = new Reels(element("reels"));

document.body.dataset.ground = query.get("ground");
// The page counts as loaded when there is something to see: until then a frame that is still being written holds that back.
const veil = document.createElement("iframe");
veil.hidden = true;
document.body.append(veil);
veil.contentDocument.open();
const scene = new Image();
scene.src = `/app_production/games-live/${encodeURIComponent(query.get("game"))}/bg.png`;
document.body.style.setProperty("--scene", `url("${scene.src}")`);

let game, texts = TEXTS.en, bet = 0, busy = true, isPoor = false, telling;
let free = null; // the free spins that are played now: { id, bet, left, total, won }
const stake = () => free ? free.bet : game.bets[bet];
// As the program around the page writes amounts.
const format = chips => chips > 9999 ? chips.toLocaleString("en").replaceAll(",", "\u00a0") : `${chips}`;

const post = (path, body) => fetch(path, { method: "POST", body: JSON.stringify({ token, ...body }) });

/** Tries until it works or is refused: connections come back. An answer that makes no sense hardly gets better. */
async function insist(attempt) {
  for (let pause = 500, nonsense = 0; ; pause = Math.min(pause * 2, 8000)) {
    try {
      return await attempt();
    } catch (error) {
      if (error instanceof Refusal || error instanceof Nonsense && ++nonsense === 3) throw error;
    }
    say(texts.lost);
    await wait(pause);
  }
}

/** A round keeps its name however often it is asked for, so it is played only once. */
const ask = (path, body, makesSense = () => true) => insist(async () => {
  const response = await post(path, body);
  const answer = await response.json();
  if (answer.status === 200) {
    if (holds(makesSense, answer)) return answer;
    throw new Nonsense(path);
  }
  throw response.ok && answer.errors ? new Refusal(answer.errors[0].code) : new Error(path);
});

function holds(check, answer) {
  try {
    return check(answer);
  } catch {
    return false;
  }
}

const isList = (list, isRight, length = list?.length) => Array.isArray(list) && list.length === length && list.length > 0 && list.every(isRight);
const isGame = ({ symbols, pays, lines, bets, bet }) => isList(symbols, symbol => typeof symbol === "string")
  && isList(pays, pay => isList(pay, Number.isFinite, 3), symbols.length) && isList(lines, line => isList(line, Number.isInteger, 5))
  && isList(bets, Number.isFinite) && bet in bets;
const isRound = ({ picture, wins, win }) => isList(picture, symbol => Number.isInteger(symbol) && symbol in game.symbols, 15) && Number.isFinite(win)
  && Array.isArray(wins) && wins.every(({ line, count }) => line in game.lines && Number.isInteger(count));

class Nonsense extends Error {}

class Refusal extends Error {
  constructor(code) {
    super(`refused: ${code}`);
    this.code = code;
  }
}

async function open() {
  game = await ask("open", {}, isGame);
  texts = TEXTS[game.language] ?? TEXTS.en;
  ({ bet, free = null } = game);
  document.title = game.title;
  document.documentElement.lang = game.language;
  for (const node of document.querySelectorAll("[data-text]")) node.textContent = texts[node.dataset.text];
  for (const node of document.querySelectorAll("[data-label]")) node.ariaLabel = texts[node.dataset.label];
  element("lines").textContent = `${game.lines.length} ${texts.lines}`;
  const first = Array.from({ length: 15 }, (_, i) => i % game.symbols.length); // no symbol on both of the first reels, so nothing seems won
  await insist(() => reels.load(game.symbols.map(picture), first));
  greet();
  rest();
}

const picture = symbol => `art/${symbol}.svg`;

function say(words, caption = "") {
  document.body.classList.add("open"); // until there is something to say, there is nothing to see
  veil.contentDocument?.close();
  veil.remove();
  element("caption").textContent = caption;
  element("amount").textContent = words;
  element("amount").parentElement.classList.add("words");
}

const greet = () => free && free.left === free.total ? say(texts.gift(free.total), game.title) : say(game.title, texts.luck);

function rest() {
  busy = false;
  update();
}

function update() {
  element("bet").textContent = format(stake());
  element("stake").textContent = free ? texts.freeStake : texts.bet;
  element("spin").disabled = busy;
  element("less").disabled = busy || bet === 0;
  element("more").disabled = busy || bet === game.bets.length - 1;
  element("less").hidden = element("more").hidden = free != null;
  showFeast();
}

/** Free spins have a light of their own, and say which one this is and what they have won. */
function showFeast(isTurning = false) {
  document.body.classList.toggle("free", free != null);
  element("feast").hidden = !free;
  element("left").textContent = free ? free.left - isTurning : "";
  if (!free) return;
  const spin = free.total - free.left + isTurning, [words, sum] = element("feast").children;
  words.textContent = spin ? texts.free(spin, free.total) : texts.gift(free.total);
  sum.textContent = free.won ? format(free.won) : "";
}

function changeBet(step) {
  if (busy || free || !game.bets[bet + step]) return;
  bet += step;
  sounds("press");
  if (element("amount").parentElement.classList.contains("words")) greet(); // a win stays
  update();
  clearTimeout(telling);
  telling = setTimeout(tellBet, 200);
}

/** The program around the page shows which jackpots the bet can win. Each spin tells it anyway, so this may fail. */
async function tellBet() {
  const answer = await post("bet", { bet }).then(response => response.json()).catch(() => null);
  if (answer?.status !== 200 || busy) return;
  const before = free?.id;
  free = answer.free ?? null;
  if (isPoor && (free || answer.highest >= 0)) [bet, isPoor] = [Math.max(0, Math.min(bet, answer.highest)), false];
  else if (free?.id === before) return;
  greet();
  update();
}

async function spin() {
  if (busy) return;
  busy = true;
  clearTimeout(telling);
  update();
  sounds("press");
  try {
    await playRound();
  } catch (error) {
    console.error(error);
    say(texts.over);
  }
  rest();
}

async function playRound() {
  const before = reels.picture;
  let round;
  say("");
  showFeast(true);
  reels.start();
  try {
    round = await ask("spin", { round: crypto.randomUUID?.() ?? `${Date.now()}-${Math.random()}`, bet, free: free?.id ?? 0 }, isRound);
  } catch (error) {
    await reels.land(before, () => {});
    if (error.code === 403) return lowerBet();
    throw error;
  }
  say("");
  await reels.land(round.picture, () => sounds("stop"));
  if (round.win > 0 || round.jackpot) await showWin(round);
  if (round.free) free = round.free;
  showFeast();
  // The program around the page celebrates a new level now; the next round waits for it.
  if (round.levelUp) await letCelebrate();
  if (free?.id !== round.next?.id) await changeFeast(round.next ?? null);
}

/** The last free spin was played, or new ones wait. */
async function changeFeast(next) {
  const last = free;
  if (last?.won) {
    await wait(900); // the last round has its moment, too
    sounds("big");
    await celebrate(last.won < last.bet * last.total ? "big" : "feast", texts.harvest(last.total), last.won, format);
  }
  free = next;
  if (free) return greet();
  say(texts.again(format(stake())), last.won ? `${texts.harvest(last.total)} ${format(last.won)}` : texts.dry);
  tellBet();
}

/** The program around the page has something to celebrate and hides the page meanwhile. */
async function letCelebrate() {
  await wait(400);
  await ask("shown");
  await wait(700);
  while (document.hidden) await wait(100);
}

/** The bet was too high, or the free spins were played elsewhere. Who can pay none is shown by the program around the page where chips come from. */
async function lowerBet() {
  const wasFree = free != null, answer = await ask("afford", {}, answer => Number.isInteger(answer.highest));
  free = answer.free ?? null;
  isPoor = !free && answer.highest < 0;
  if (free) return greet();
  const isLowered = answer.highest >= 0 && answer.highest < bet;
  if (isLowered) bet = answer.highest;
  say(isPoor ? texts.poor : isLowered || !wasFree ? texts.lowered : texts.again(format(stake())));
}

/** Each win has the size it has: what doesn't bring the bet back is told quietly, and only large ones fill the page. */
async function showWin(round) {
  const isSmall = round.win < stake(), result = element("amount").parentElement;
  reels.show(round.wins.map(win => ({ cells: game.lines[win.line].map((row, reel) => [reel, row]), count: win.count })), isSmall);
  const times = round.win / stake();
  const size = times >= 25 ? "huge" : times >= 8 ? "big" : null;
  sounds(size || round.jackpot ? "big" : isSmall ? "small" : "win");
  // A jackpot is larger than the page.
  if (round.jackpot) await letCelebrate();
  else if (size) await celebrate(size, texts[size], round.win, format);
  if (!round.win) return greet();
  result.classList.remove("words");
  result.classList.toggle("small", isSmall);
  element("caption").textContent = round.fromJackpot ? texts.fromJackpot(format(round.fromJackpot)) : texts.win;
  if (!size && !round.jackpot && !isSmall) await countUp(element("amount"), round.win, 600, format);
  element("amount").textContent = format(round.win);
}

function showRules() {
  element("table").querySelector("p").textContent = free ? texts.freeExplanation : texts.explanation;
  element("table").querySelector("ul").replaceChildren(...game.symbols.map((symbol, i) => {
    const item = document.createElement("li"), image = new Image(), pays = document.createElement("span");
    image.src = picture(symbol);
    image.alt = "";
    const pay = count => format(game.pays[i][count - 3] * stake() / game.lines.length);
    for (const count of [5, 4, 3]) {
      const times = document.createElement("i");
      times.textContent = `${count}x`;
      pays.append(times, pay(count));
    }
    item.append(image, pays);
    return item;
  }));
  element("table").showModal();
  element("table").focus(); // else its button has a ring, as if somebody used the keyboard
}

element("spin").onclick = spin;
element("less").onclick = () => changeBet(-1);
element("more").onclick = () => changeBet(1);
element("rules").onclick = () => game && showRules();
// A button that was clicked would take the space bar, which is there for spinning.
addEventListener("mousedown", event => event.preventDefault());
addEventListener("keydown", event => {
  if (element("table").open || event.repeat) return;
  if (event.key === " " && document.activeElement.tagName !== "BUTTON") spin();
  if (event.key === "ArrowUp") changeBet(1);
  if (event.key === "ArrowDown") changeBet(-1);
});
// Whoever was in the shop may come back with chips or with free spins.
document.addEventListener("visibilitychange", () => game && !busy && !document.hidden && tellBet());
open().catch(() => say(texts.over));
