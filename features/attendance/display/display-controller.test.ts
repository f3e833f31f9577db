/*
 * Runs the real display controller against a small server held in memory, under fake timers.
 * `madeUpServer` keeps the displays and can be slow or silent, `desk` joins it to a controller and
 * reads the latest view, and each test moves the time on with `wait`. Tests change `server`
 * directly to play the network or another device, then compare the phase on the screen with the
 * displays that the server still has open.
 */
import type { ApiClient } from "@/api/staff-api";
import { createDisplayController, type DisplayView } from "./display-controller";

const START = Date.parse("2031-03-10T12:00:00Z");
/** The phone's clock is an hour behind the server's. */
const BEHIND_MS = 3_600_000;

/**
 * `codes` counts the codes issued so far and becomes part of the token, so a test can tell a new
 * code from an old one.
 */
type Display = { id: string; branchId: string; requestKey: string; codes: number; open: boolean };

/** One display a branch, as the server has it. While `down`, a call gets no answer; with "mute" it still lands. */
function madeUpServer() {
  const displays: Display[] = [];
  const server = { displays, down: false as boolean | "mute", opens: [] as string[], slowMs: 0 };
  const conflict = (error: string) => ({ status: 409, data: { error } });
  // `act` takes effect before the delay, so a slow call has already changed the server while the
  // controller still waits. `down` is read again afterwards: an answer is also lost if the network
  // goes in the meantime.
  const answer = async <Answer>(act: () => Answer): Promise<Answer> => {
    if (server.down === true) throw new Error("no answer");
    const done = act();
    if (server.slowMs > 0) await new Promise((resolve) => setTimeout(resolve, server.slowMs));
    if (server.down) throw new Error("no answer");
    return done;
  };
  // Without a code the answer still names an open display, which makes the controller ask for one
  // through `refresh`.
  const issue = (display: Display, withCode = true) => {
    if (withCode) display.codes += 1;
    const nowMs = Date.now() + BEHIND_MS;
    const at = (ms: number) => new Date(nowMs + ms).toISOString();
    const code = withCode
      ? { token: `${display.id} code ${display.codes}`, issuedAt: at(0), expiresAt: at(60_000) }
      : { token: null, issuedAt: null, expiresAt: null };
    return {
      display: { displayId: display.id, gymName: "Gym", branchName: display.branchId, status: "open", serverNow: at(0) },
      ...code,
      refreshAfterSeconds: 30,
    };
  };
  const openOne = (id: string) => {
    const display = displays.find((one) => one.id === id && one.open);
    if (!display) throw { status: 404 };
    return display;
  };
  const gymDisplay = {
    open: ({ branchId, requestKey }: { branchId: string; requestKey: string }) =>
      answer(() => {
        // Noted before any check, so refused opens count as well; one sent while `down` is true
        // never gets here.
        server.opens.push(requestKey);
        // Must come before the conflict check, or a repeated open would be refused because of the
        // very display it made.
        const same = displays.find((one) => one.requestKey === requestKey);
        if (same) return issue(same, false);
        if (displays.some((one) => one.branchId === branchId && one.open)) throw conflict("gym display already open");
        const display = { id: `display ${displays.length + 1}`, branchId, requestKey, codes: 0, open: true };
        displays.push(display);
        return issue(display);
      }),
    refresh: ({ displayId }: { displayId: string }) => answer(() => issue(openOne(displayId))),
    close: ({ displayId }: { displayId: string }) =>
      answer(() => {
        openOne(displayId).open = false;
      }),
  };
  // Bypasses `answer`, so it is never slow and still replies while the server is "mute": there
  // only the display calls lose their answers.
  const context = async () => {
    if (server.down === true) throw new Error("no answer");
    return { assignmentId: "assignment" };
  };
  const api = { attendanceVisits: { context }, gymDisplay };
  return { server, api: api as unknown as ApiClient };
}

function desk() {
  const { server, api } = madeUpServer();
  let view: DisplayView | undefined;
  const display = createDisplayController({
    readApi: () => api,
    appActive: true,
    onChange: (next) => {
      view = next;
    },
  });
  display.setBranch("Marine Drive");
  const phase = () => view?.state.phase;
  // Not every state carries a challenge, hence the `in` check.
  const token = () => (view?.state && "challenge" in view.state ? view.state.challenge?.token : undefined);
  const openIds = () => server.displays.filter(({ open }) => open).map(({ id }) => id);
  return { server, display, phase, token, openIds };
}

/**
 * The async variant lets promises settle between timers, which the controller's chains of awaited
 * calls need.
 */
const wait = (seconds: number) => jest.advanceTimersByTimeAsync(seconds * 1000);

// The fixed start also sets the server's time, which is worked out from `Date.now()`.
beforeEach(() => void jest.useFakeTimers({ now: START }));
afterEach(() => jest.useRealTimers());

test("codes change by the server's clock, and go on after three minutes without a network", async () => {
  const { server, display, phase, token } = desk();
  display.open();
  await wait(29);
  expect(token()).toBe("display 1 code 1");
  await wait(2);
  expect(token()).toBe("display 1 code 2");
  server.down = true;
  // The next change falls due within this wait and fails, then is tried again every 5 seconds.
  // Code 2 stays in the view although its 60 seconds run out long before the end.
  await wait(180);
  expect([phase(), token()]).toEqual(["unreachable", "display 1 code 2"]);
  server.down = false;
  // One retry interval is enough to reach the server again.
  await wait(5);
  expect([phase(), token()]).toEqual(["showing", "display 1 code 3"]);
});

test("a phone that sleeps closes its display, and opens another on waking, also when its network wakes later", async () => {
  const { server, display, phase, openIds } = desk();
  display.open();
  await wait(1);
  // The network goes first, so the close sent on falling asleep fails and display 1 stays open on
  // the server.
  server.down = true;
  display.setAppActive(false);
  await wait(40);
  display.setAppActive(true);
  await wait(1);
  expect([phase(), openIds()]).toEqual(["unreachable", ["display 1"]]);
  server.down = false;
  // The reopening tries again after 5 seconds. It first closes display 1, which would otherwise
  // hold the branch, and then opens display 2.
  await wait(5);
  expect([phase(), openIds()]).toEqual(["showing", ["display 2"]]);
  // Unlike sleep, a loss of focus is final: neither waking nor the returning focus opens anything.
  display.blur();
  display.setAppActive(false);
  display.setAppActive(true);
  display.focus();
  await wait(10);
  expect([phase(), openIds()]).toEqual(["closed", []]);
});

test("an open whose answer was lost is repeated under its key, and another branch has its own", async () => {
  const { server, display, phase, token } = desk();
  // The server makes display 1 and issues its first code, but the answer is lost.
  server.down = "mute";
  display.open();
  await wait(1);
  expect(phase()).toBe("unreachable");
  server.down = false;
  // The same key finds display 1 again, without a code, so a refresh brings one. The other branch
  // then opens under a new key: three opens, two keys.
  display.open();
  await wait(1);
  display.close();
  display.chooseBranch("Fort Kochi");
  display.open();
  await wait(1);
  expect([new Set(server.opens).size, server.opens.length, token()]).toEqual([2, 3, "display 2 code 1"]);
});

test("an answer that comes after the screen was left brings no display that stays open", async () => {
  const { server, display, phase, openIds } = desk();
  server.slowMs = 1000;
  display.open();
  await wait(0.5);
  // The controller does not know the display's id yet, so leaving has nothing to close. The answer
  // at 1 second belongs to an older generation, and only then is display 1 closed.
  display.blur();
  expect(openIds()).toEqual(["display 1"]);
  await wait(3);
  expect([phase(), openIds()]).toEqual(["closed", []]);
});

test("a display on another device is told at once, and one of this screen's own only when it stays", async () => {
  const { server, display, phase } = desk();
  server.displays.push({ id: "elsewhere", branchId: "Marine Drive", requestKey: "other", codes: 1, open: true });
  display.open();
  await wait(0.1);
  // No close of its own was pending, so there is no second try: one open, and the refusal shows.
  expect([phase(), server.opens.length]).toEqual(["already-open", 1]);

  server.displays[0]!.open = false;
  display.open();
  await wait(1);
  // The close lands late: the next open meets the display that is still there.
  const [, own] = server.displays;
  // The made-up server closes the display within this call, and the next line opens it again to
  // act out a close that has not landed.
  display.close();
  own!.open = true;
  display.open();
  // The first try has met the conflict by now. The single retry has to fall within the next 0.3
  // seconds, after the display is gone, for the phase to be "showing".
  await wait(0.3);
  own!.open = false;
  await wait(0.3);
  expect(phase()).toBe("showing");
});
