/*
 * Runs the session's functions in one fixed sequence and checks after each step how far the epoch
 * moved and what a subscriber heard.
 */
import * as session from "./session-epoch";

test("each change of the session advances the epoch as often as it says something new", () => {
  const heard: number[] = [];
  const unsubscribe = session.subscribeStaffSessionEpoch(() => heard.push(session.getStaffSessionEpoch()));
  expect(session.getStaffSessionEpoch()).toBe(0);

  // All steps share the module's state, so their order matters: a refusal counts 1 after a
  // confirmed session but 0 after another refusal.
  const steps = [
    ["a refusal", session.invalidateStaffSession, 1],
    ["a second refusal", session.invalidateStaffSession, 0],
    ["an accepted call", session.confirmStaffSession, 0],
    ["a refusal after it", session.invalidateStaffSession, 1],
    ["a sign-in", session.establishStaffSession, 1],
    ["the next refusal", session.invalidateStaffSession, 1],
    ["live routes built anew leave the session refused", session.resetStaffLiveRoutes, 1],
    ["so a refusal is no news", session.invalidateStaffSession, 0],
    ["the start of a sign-out", session.endStaffSession, 1],
    ["its end", session.endStaffSession, 1],
  ] as const;
  for (const [step, run, advance] of steps) {
    const before = session.getStaffSessionEpoch();
    run();
    expect([step, session.getStaffSessionEpoch() - before]).toEqual([step, advance]);
  }
  // The advances add up to 7, and the listener runs after the count has moved, so it reads 1
  // first.
  expect(heard).toEqual([1, 2, 3, 4, 5, 6, 7]);

  unsubscribe();
  unsubscribe();
  session.endStaffSession();
  expect(heard).toHaveLength(7);
});
