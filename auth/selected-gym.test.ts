/*
 * Checks the selection that the whole application shares: who hears of a change, which gym a
 * screen ends up with, and how long a confirmed switch holds. The selection lives in the module
 * and outlasts a test, hence the clearing before each one.
 */
import {
  clearSelectedBusinessId,
  endConfirmedSwitch,
  getSelectedBusinessId,
  isSwitchConfirmed,
  noteConfirmedSwitch,
  resolveBusinessId,
  setSelectedBusinessId,
  subscribeSelectedBusinessId,
} from "./selected-gym";

beforeEach(clearSelectedBusinessId);

test("every change is told once, also behind a listener that fails", () => {
  const heard: (string | null)[] = [];
  // The failing listener subscribes first, and a Set is walked in the order of insertion, so its
  // error comes before the other one is called.
  const endFailing = subscribeSelectedBusinessId(() => {
    throw new Error("a screen failed");
  });
  const end = subscribeSelectedBusinessId(() => heard.push(getSelectedBusinessId()));
  setSelectedBusinessId("b");
  setSelectedBusinessId("b");
  clearSelectedBusinessId();
  clearSelectedBusinessId();
  end();
  endFailing();
  // Both subscriptions have ended, so "c" must not appear in what was heard.
  setSelectedBusinessId("c");
  expect(heard).toEqual(["b", null]);
});

test.each([
  { rule: "a route's gym wins", candidate: "b", selected: "c", gym: "b" },
  { rule: "a route's gym outside the account falls back to the selection", candidate: "a", selected: "c", gym: "c" },
  { rule: "a selection outside the account counts as none", candidate: "a", selected: "a", gym: null },
])("$rule", ({ candidate, selected, gym }) => {
  setSelectedBusinessId(selected);
  expect(resolveBusinessId(candidate, ["b", "c"])).toBe(gym);
});

test("a confirmed switch holds until the gym's scope is active or another gym is selected", () => {
  setSelectedBusinessId("a");
  noteConfirmedSwitch("b");
  setSelectedBusinessId("b");
  expect(isSwitchConfirmed("b")).toBe(true);
  setSelectedBusinessId("a");
  expect(isSwitchConfirmed("b")).toBe(false);

  noteConfirmedSwitch("b");
  // Ending the switch for "a" leaves the confirmation of "b" alone, since the two ids differ.
  endConfirmedSwitch("a");
  expect(isSwitchConfirmed("b")).toBe(true);
  endConfirmedSwitch("b");
  expect(isSwitchConfirmed("b")).toBe(false);
});
