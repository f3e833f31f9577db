import { mkdirSync } from "node:fs";
import { type Page, type Request, test } from "@playwright/test";
import type { Trial } from "../journey";
import { controlsOffScreen, cutOffTexts, enlargeText, seriousFindings, smallControls } from "../page-checks";

/** What leads out of the application or the session, or changes the look that is walked through. */
const LEAVES = /^(sign out|open display|open whatsapp|call |email |use the (system|light|dark))/i;
/** Rows that do something only until they are read, and an invoice that waits for the owner's reason. */
const QUIET = /^Inbox|› Issue invoice$/;
/** Without a network the display only says what it is for; the phone's own way back leads out. */
const ONLY_TELLS = /^\/staff\/live\/display$/;
/** Pressed last: nothing else of a sheet can be reached afterwards. */
const CLOSES = /^(close|cancel|got it|not now|keep|back|done)/i;
/** A refusal that the screen tells, and a member without a photo; the browser notes both. */
const REFUSED = /status of 40[349]/;
const CUT_OFF = /ERR_(INTERNET_DISCONNECTED|FAILED)/;

/** What every write is answered, so that the gym stays as it is. */
const REFUSAL = { defined: false, code: "CONFLICT", status: 409, message: "Refused on a walk.", data: {} };
/** What only asks, though it is posted. */
const ASKS = /\/(members\/search|announcements\/preview)$/;

const LONGEST_WAIT_MS = 20_000;
const LONGEST_WAY_BACK = 5;

type Control = { mark: string; role: string; name: string; within: string };
type Place = { address: string; heading: string; sheets: string[]; controls: Control[]; tabs: string[]; text: string; changes: number };

type WalkOptions = {
  /** Screens elsewhere are opened, but nothing is pressed there. */
  only?: RegExp;
  offline?: boolean;
  /** The folder for a picture of each place, once more with large text. */
  pictures?: string;
};

const placeName = ({ address, heading, sheets }: Place) => [address, heading, ...sheets].join(" › ");

/** Presses everything on every screen once, and notes what is wrong there. */
export class Walk {
  readonly findings: string[] = [];
  presses = 0;
  readonly #pressed = new Set<string>();
  readonly #checked = new Set<string>();
  readonly #entered = new Set<string>();
  readonly #pending = new Set<Request>();
  #answers = 0;
  #at = "start";
  #people = /$^/;

  constructor(
    readonly page: Page,
    readonly trial: Trial,
    readonly options: WalkOptions = {},
  ) {
    if (options.pictures) mkdirSync(options.pictures, { recursive: true });
    page.setDefaultTimeout(LONGEST_WAIT_MS);
    page.on("pageerror", ({ message }) => this.#note(`page error: ${message}`));
    page.on("console", (message) => {
      const text = message.text();
      if (["error", "warning"].includes(message.type()) && !REFUSED.test(text) && !CUT_OFF.test(text)) this.#note(`console: ${text} ${message.location().url}`);
    });
    page.on("request", (request) => {
      this.#answers += 1;
      this.#pending.add(request);
    });
    const answer = () => {
      this.#answers += 1;
    };
    // A document is saved, or printed.
    page.on("download", answer);
    page.on("frameattached", answer);
    page.on("filechooser", async (chooser) => {
      answer();
      await chooser.setFiles([]);
    });
    const end = (request: Request) => void this.#pending.delete(request);
    page.on("requestfinished", end);
    page.on("requestfailed", end);
  }

  /** From the first screen of each tab to everything behind it. */
  async everything(): Promise<void> {
    const members = await this.trial.get<{ displayName: string | null }[]>("records?kind=members");
    const accounts = await this.trial.get<{ name: string | null }[]>("records?kind=accounts");
    const names = [...members.map(({ displayName }) => displayName), ...accounts.map(({ name }) => name)].filter((name) => name !== null);
    this.#people = new RegExp(names.sort((one, other) => other.length - one.length).join("|"), "g");
    await this.page.route("**/api/v1/rpc/**", (route) => {
      // Without a network nothing arrives, and the phone keeps what may wait.
      if (this.options.offline || route.request().method() === "GET" || ASKS.test(route.request().url())) return route.fallback();
      return route.fulfill({ status: 409, json: { json: REFUSAL } });
    });
    await this.#settle();
    for (const tab of (await this.#look()).tabs) {
      let first: string | undefined;
      const open = async () => {
        const button = this.page.getByRole("tablist").last().getByRole("tab", { name: tab });
        const isInReach = async () => (await this.#look()).sheets.length === 0 && (await button.isVisible());
        for (let step = 0; step < LONGEST_WAY_BACK && !(await isInReach()); step += 1) await this.#leave(await this.#look());
        if (!(await isInReach())) await this.page.goto("/staff/live");
        // A second press leads to the tab's first screen.
        let place: Place;
        let presses = 0;
        do {
          await button.click();
          await this.#settle();
          place = await this.#look();
          presses += 1;
        } while (presses < 2 && placeName(place) !== first);
        first ??= placeName(place);
        return place;
      };
      this.#at = tab;
      await this.#visit(await open(), open);
    }
  }

  async #visit(place: Place, reopen: () => Promise<Place>): Promise<void> {
    this.#entered.add(placeName(place));
    this.#read(place);
    if (this.options.only && !this.options.only.test(place.address)) return;
    let here = await this.#check(place);
    for (let next = this.#next(here); next; next = this.#next(here)) {
      const key = this.#key(here, next);
      const before = here;
      this.#at = [placeName(here), next.within, next.name].filter(Boolean).join(" › ");
      here = await test.step(this.#at, () => this.#press(before, next));
      if (placeName(here) === placeName(place)) {
        here = await this.#check(here);
        continue;
      }
      const closes = CLOSES.test(next.name);
      if (!closes && !this.#entered.has(placeName(here))) {
        const at = this.#at;
        const enter = async () => {
          const outer = await this.#return(place, reopen);
          const same = outer.controls.find((control) => this.#key(outer, control) === key);
          return same ? this.#press(outer, same) : outer;
        };
        await this.#leave(here);
        // A sheet that led to another screen need not be open any more.
        const from = placeName(here.sheets.length > 0 ? place : { ...place, sheets: [] });
        const left = placeName(await this.#lookFor((now) => placeName(now) === from));
        if (left !== from) this.#note(`no way back: at ${left} in place of ${from}`);
        await this.#visit(await enter(), enter);
        this.#at = at;
      }
      if (closes && !this.#next(before)) return;
      here = await this.#return(place, reopen);
    }
  }

  #next(place: Place): Control | undefined {
    const open = place.controls.filter((control) => !this.#pressed.has(this.#key(place, control)) && !LEAVES.test(control.name));
    // What chooses another content comes after that which stands there, and what ends it all comes last.
    const order = ({ role, name }: Control) => (CLOSES.test(name) ? 2 : role === "radio" || role === "tab" ? 1 : 0);
    return open.sort((one, other) => order(one) - order(other))[0];
  }

  async #press(place: Place, control: Control): Promise<Place> {
    this.#pressed.add(this.#key(place, control));
    this.presses += 1;
    const answers = this.#answers;
    const button = this.page.locator(`[data-walk="${control.mark}"]`);
    if (/^search/i.test(control.name)) await button.locator("xpath=preceding::input[1]").fill("an");
    await button.click({ timeout: LONGEST_WAIT_MS }).catch(async (failure) => {
      // A list loads its rest by itself when its end comes into view.
      if (!/^load (more|older)/i.test(control.name) || (await button.count()) > 0) throw failure;
    });
    await this.#settle();
    const has = (here: Place) =>
      QUIET.test(`${control.within} › ${control.name}`) ||
      placeName(here) !== placeName(place) ||
      here.text !== place.text ||
      here.changes > place.changes ||
      this.#answers > answers;
    const here = await this.#lookFor(has);
    if (!has(here)) this.#note("does nothing that can be seen");
    return here;
  }

  /** As the phone's own way back does. */
  async #leave({ sheets }: Place): Promise<void> {
    if (sheets.length > 0) await this.page.keyboard.press("Escape");
    else await this.page.goBack();
    // A link that closes screens on its way leaves a browser less to go back to than a phone.
    if (!this.page.url().startsWith("http")) await this.page.goto("/staff/live");
    await this.#settle();
  }

  async #return(to: Place, reopen: () => Promise<Place>): Promise<Place> {
    const isThere = (place: Place) => placeName(place) === placeName(to);
    let here = await this.#look();
    if (!isThere(here) && (here.sheets.length > to.sheets.length || here.address !== to.address)) {
      await this.#leave(here);
      here = await this.#look();
    }
    if (!isThere(here)) here = await reopen();
    // Where it has gone, for example because another gym was chosen, what was left there stays unseen.
    return isThere(here) ? here : { ...to, controls: [] };
  }

  async #check(place: Place): Promise<Place> {
    const parts = place.controls.map(({ within, name }) => `${placeName(place)} ${within} ${this.#plain(name).split(/[ ,]/, 2).join(" ")}`);
    const fresh = [...new Set(parts)].filter((part) => !this.#checked.has(part));
    const isNew = !this.#checked.has(placeName(place));
    for (const part of [placeName(place), ...fresh]) this.#checked.add(part);
    // A few other controls do not make another screen.
    if (!isNew && fresh.length < 3) return place;

    this.#read(place);
    for (const finding of await seriousFindings(this.page)) this.#note(finding);
    for (const control of await smallControls(this.page)) this.#note(`small: ${control}`);
    await this.#takePicture("");
    const enlarged = await enlargeText(this.page);
    for (const text of await cutOffTexts(this.page)) this.#note(`cut off: ${text}`);
    for (const control of await controlsOffScreen(this.page)) this.#note(`off the screen: ${control}`);
    await this.#takePicture(" large");
    await enlarged.evaluate((style) => style.parentNode?.removeChild(style));
    // A heading that scrolls along in large text has been drawn anew, with its controls.
    await this.#settle();
    return this.#look();
  }

  /** What the page itself tells, also where nothing is pressed. */
  #read({ address, heading, controls, tabs, text }: Place): void {
    for (const wrong of text.match(/undefined|NaN|\bnull\b|\[object|Invalid Date|not built yet|Unmatched Route/g) ?? []) this.#note(`reads "${wrong}"`);
    if (!heading) this.#note("has no heading");
    if (controls.length === 0 && tabs.length === 0 && !ONLY_TELLS.test(address)) this.#note("has nothing to press");
  }

  async #takePicture(kind: string): Promise<void> {
    const { pictures } = this.options;
    if (pictures) await this.page.screenshot({ path: `${pictures}/${this.#checked.size} ${this.#at.replace(/[^\w›]+/g, " ").slice(-120)}${kind}.png` });
  }

  #note(what: string): void {
    const finding = `${this.#at}: ${what}`;
    if (this.findings.includes(finding)) return;
    this.findings.push(finding);
    console.log(finding);
  }

  /** Without what differs from row to row and from day to day. */
  #plain(text: string): string {
    return text
      .replace(this.#people, "NAME")
      .replace(/\b(jan|feb|mar|apr|may|jun|jul|aug|sept?|oct|nov|dec|(mon|tues|wednes|thurs|fri|satur|sun)day)\b/gi, "DAY")
      .replace(/\d[\d,.:]*( [ap]m\b)?/gi, "0")
      .trim();
  }

  #key(place: Place, { role, name, within }: Control): string {
    const plain = this.#plain(name);
    // The bell stands on many screens.
    return /^Notifications(, 0 unread)?$/.test(plain) && role === "button" ? "bell" : [placeName(place), this.#plain(within), role, plain].join(" | ");
  }

  /** Until no answer is due, nothing moves and nothing says that it is loading. */
  async #settle(): Promise<void> {
    const end = Date.now() + 3 * LONGEST_WAIT_MS;
    while (Date.now() < end) {
      // An answer that comes meanwhile is not drawn yet.
      const isAnswered = this.#pending.size === 0;
      // A press may lead to another page while this one is asked.
      const isStill = await this.page.evaluate(untilStill).catch(() => false);
      if (isStill && isAnswered && this.#pending.size === 0) return;
    }
    this.#note("does not come to rest");
  }

  async #lookFor(test: (place: Place) => boolean): Promise<Place> {
    const end = Date.now() + LONGEST_WAIT_MS;
    let place = await this.#look();
    while (!test(place) && Date.now() < end) {
      await this.#settle();
      place = await this.#look();
    }
    return place;
  }

  async #look(): Promise<Place> {
    const place = await this.page.evaluate(describePlace);
    return { ...place, heading: this.#plain(place.heading), sheets: place.sheets.map((name) => this.#plain(name)) };
  }
}

function describePlace(): Place {
  // What was tried again may say the same as before.
  const page = window as Window & { textChanges?: number };
  if (page.textChanges === undefined) {
    page.textChanges = 0;
    const count = () => {
      page.textChanges = (page.textChanges ?? 0) + 1;
    };
    new MutationObserver(count).observe(document.body, { subtree: true, childList: true, characterData: true });
  }
  const isShown = (element: Element) => element.checkVisibility({ visibilityProperty: true }) && !element.closest("[inert], [aria-hidden='true'], .leaving");
  const nameOf = (element: Element) => {
    const label = document.getElementById(element.getAttribute("aria-labelledby") ?? "");
    return (element.getAttribute("aria-label") ?? (label ?? element).textContent ?? "").replace(/\s+/g, " ").trim();
  };
  const shown = (selector: string, within: ParentNode = document) => [...within.querySelectorAll(selector)].filter(isShown);
  const sheets = shown("dialog[open]");
  const bar = shown("[role='tablist']").at(-1);
  const idle =
    ":disabled, [aria-disabled='true'], [role='radio'][aria-checked='true'], [role='tab'][aria-selected='true'], [aria-current='true'], [tabindex='-1'][aria-label^='Close']";
  const controls = shown(
    "button, a[href], [role='button'], [role='link'], [role='tab'], [role='radio'], [role='checkbox'], [role='switch']",
    sheets.at(-1) ?? document,
  );
  for (const marked of document.querySelectorAll("[data-walk]")) marked.removeAttribute("data-walk");
  const states = [...document.querySelectorAll("[aria-checked], [aria-selected], [aria-expanded]")];
  return {
    address: location.pathname.replace(/[0-9a-f]{8}-[0-9a-f-]{27}/g, ":id"),
    heading: shown("h1, [role='heading'][aria-level='1']").at(-1)?.textContent ?? "",
    sheets: sheets.map(nameOf),
    controls: controls
      .filter((element) => !element.matches(idle) && !bar?.contains(element))
      .map((element, index) => {
        element.setAttribute("data-walk", String(index));
        const part = element.parentElement?.closest("[role='region'], [role='radiogroup'], section");
        return { mark: String(index), role: element.role ?? element.tagName, name: nameOf(element), within: part ? nameOf(part).slice(0, 40) : "" };
      }),
    changes: page.textChanges,
    tabs: bar ? [...bar.querySelectorAll("[role='tab']")].map(nameOf) : [],
    text: [
      ...[...document.querySelectorAll("#root, dialog")].map((element) => element.textContent),
      ...states.map(({ ariaChecked, ariaSelected, ariaExpanded }) => `${ariaChecked ?? ariaSelected ?? ariaExpanded}`),
    ].join("\n"),
  };
}

/** Resolves once the page has not changed for a moment; false while a screen still lacks a part. */
function untilStill(): Promise<boolean> {
  const has = (selector: string, test: (element: Element) => boolean) =>
    [...document.querySelectorAll(selector)].some((element) => test(element) && element.checkVisibility({ visibilityProperty: true }));
  const isMoving = () => document.getAnimations().some((one) => one.playState === "running" && one.effect?.getTiming().iterations !== Number.POSITIVE_INFINITY);
  return new Promise((resolve) => {
    const look = () => {
      if (isMoving()) {
        timer = setTimeout(look, 50);
        return;
      }
      watcher.disconnect();
      resolve(
        has("[role='heading'], dialog", () => true) &&
          !has("[dir='auto']", ({ textContent }) => /^(Loading|Checking|Opening|Syncing) ?[^.]*…$/.test(textContent ?? "")),
      );
    };
    let timer = setTimeout(look, 60);
    const watcher = new MutationObserver(() => {
      clearTimeout(timer);
      timer = setTimeout(look, 60);
    });
    watcher.observe(document.body, { subtree: true, childList: true, characterData: true, attributes: true });
  });
}
