/*
 * Presses through `GymSelector` as a user would and checks which gym ends up selected and what was
 * asked on the way. Only the unsent count, the dialog and `openScreen` are mocked; the selection
 * store, `switchGym`, the form entries and the count of saves under way are the real ones. A
 * choice therefore runs from the pressed row through the count and the dialog's answer to
 * `getSelectedBusinessId`. That store outlives a single test, so it is cleared before each one.
 */
import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { useState } from "react";
import { clearSelectedBusinessId, getSelectedBusinessId, isSwitchConfirmed, setSelectedBusinessId } from "@/auth/selected-gym";
import { readUnsentOutboxSummary } from "@/data/outbox/outbox-db";
import { countSave } from "@/data/saves/saves-under-way";
import { type ConfirmDialogOptions, confirmDialog } from "@/platform/page/confirm-dialog";
import { Field } from "@/ui/forms/field";
import { ScreenEntries } from "@/ui/forms/screen-entries";
import { GymSelector } from "./gym-selector";

jest.mock("@/data/outbox/outbox-db", () => ({ readUnsentOutboxSummary: jest.fn() }));
jest.mock("@/platform/page/confirm-dialog", () => ({ confirmDialog: jest.fn() }));
jest.mock("@/features/frame/open-screen", () => ({ openScreen: jest.fn() }));

const summary = jest.mocked(readUnsentOutboxSummary);
const dialog = jest.mocked(confirmDialog);
const GYMS = [
  { id: "a", name: "North" },
  { id: "b", name: "South" },
  { id: "c", name: "East" },
];

// `mockReset` drops return values as well as calls. A test that switches gyms must set its own
// summary: an unset mock yields undefined, which `switchGym` treats as a count that failed.
beforeEach(async () => {
  await act(async () => clearSelectedBusinessId());
  summary.mockReset();
  dialog.mockReset();
});

/**
 * The pattern finds the field in both of its states, "Choose a gym" and "Gym: North. Change gym",
 * and works while no gym in `GYMS` has "gym" in its name. The plain string has to match a whole
 * name, so "North" finds the row in the list and not the field.
 */
async function choose(name: string) {
  await fireEvent.press(screen.getByRole("button", { name: /gym/i }));
  await fireEvent.press(screen.getByRole("button", { name }));
}

test("an account with one gym sees nothing and works in that gym", async () => {
  // An id outside the account shows that the effect replaces a stale selection, not just an empty
  // one.
  setSelectedBusinessId("elsewhere");
  await render(<GymSelector memberships={GYMS.slice(0, 1)} emptyCopy="" />);
  expect([screen.toJSON(), getSelectedBusinessId()]).toEqual([null, "a"]);
});

test("the hint to pick a gym goes with the first choice, also when the choice names no gym of the account", async () => {
  await render(<GymSelector memberships={GYMS} emptyCopy="" />);
  const hint = "Pick a gym to load this screen. Nothing loads until you choose.";
  expect(screen.getByText(hint)).toBeTruthy();
  // The selection is no longer null, so the hint goes, yet no membership has this id, so the field
  // has no name to show and still asks for a choice.
  await act(async () => setSelectedBusinessId("elsewhere"));
  expect([screen.queryByText(hint), screen.getByRole("button", { name: "Choose a gym" })]).toEqual([null, expect.anything()]);
});

// `asked` is the start of the expected message, or null where no dialog may appear. A total of 4
// gives "holds 4 unsent saves", while a null summary becomes a null count and gives "may hold
// saves".
test.each([
  { rule: "nothing waits, nothing is asked", read: { total: 0, scopes: [] }, asked: null },
  { rule: "one save", read: { total: 1, scopes: [] }, asked: /^This phone holds 1 unsent save\. Unsent saves wait/ },
  { rule: "several saves", read: { total: 4, scopes: [] }, asked: /^This phone holds 4 unsent saves\. Unsent saves wait/ },
  { rule: "saves that cannot be counted", read: null, asked: /^This phone may hold saves that were never sent\. Unsent saves wait/ },
])("$rule", async ({ read, asked }) => {
  setSelectedBusinessId("a");
  summary.mockResolvedValue(read);
  dialog.mockResolvedValue(true);
  await render(<GymSelector memberships={GYMS} emptyCopy="" />);
  await choose("South");
  // Comparing the whole list of messages also proves that the dialog opened once, or not at all.
  expect(dialog.mock.calls.map(([options]) => options.message)).toEqual(asked ? [expect.stringMatching(asked)] : []);
  // A switch is noted as confirmed only after a dialog, so with a total of 0 the result is "b" and
  // false.
  expect([getSelectedBusinessId(), isSwitchConfirmed("b")]).toEqual(["b", asked !== null]);
});

test("what is entered in a form, or on its way to the server, is named first", async () => {
  setSelectedBusinessId("a");
  // With nothing unsent, a dialog can only come from the form or from a save under way.
  summary.mockResolvedValue({ total: 0, scopes: [] });
  // The answer stays "no" to the end, so the last choice can reach "b" only if no dialog opens.
  dialog.mockResolvedValue(false);
  await render(
    <ScreenEntries value={new Set()}>
      <Note />
      <GymSelector memberships={GYMS} emptyCopy="" />
    </ScreenEntries>,
  );
  await fireEvent.changeText(screen.getByLabelText("Note"), "Called, no answer");
  await choose("South");
  // Emptying the field removes the first reason to ask, which leaves the pending save as the only
  // cause of the second dialog.
  await fireEvent.changeText(screen.getByLabelText("Note"), "");
  // The promise runs its executor at once, so `answer` already holds the real resolver when
  // `countSave` returns.
  let answer = () => {};
  const save = countSave(new Promise<void>((resolve) => (answer = resolve)));
  await choose("South");
  // The end anchor shows that no sentence about unsent saves follows.
  const unsaved = expect.stringMatching(/not saved yet and may be lost\.$/);
  expect([dialog.mock.calls.map(([{ message }]) => message), getSelectedBusinessId()]).toEqual([[unsaved, unsaved], "a"]);
  answer();
  await save;
  await choose("South");
  expect(getSelectedBusinessId()).toBe("b");
});

function Note() {
  const [text, setText] = useState("");
  return <Field label="Note" value={text} onChangeText={setText} />;
}

test("each alert switches to its own gym, whatever was selected meanwhile, and staying changes nothing", async () => {
  setSelectedBusinessId("a");
  // A failed read counts as unknown, so each choice of another gym asks.
  summary.mockRejectedValue(new Error("locked"));
  const answers: ((confirmed: boolean) => void)[] = [];
  // Each dialog stays open until the test answers it; `answers` holds them in the order asked:
  // South 0, East 1, North 2.
  dialog.mockImplementation((_options: ConfirmDialogOptions) => new Promise((resolve) => answers.push(resolve)));
  await render(<GymSelector memberships={GYMS} emptyCopy="" />);
  await choose("South");
  await choose("East");
  // The later dialog is answered first. Each `switchGym` call keeps its own gym id, so answer 1
  // selects "c" and answer 0 then selects "b".
  await act(async () => answers[1]!(true));
  expect(getSelectedBusinessId()).toBe("c");
  await act(async () => answers[0]!(true));
  expect(getSelectedBusinessId()).toBe("b");

  await choose("North");
  await act(async () => answers[2]!(false));
  expect(getSelectedBusinessId()).toBe("b");
});

test("the gym already selected closes the list, and nothing is read", async () => {
  setSelectedBusinessId("a");
  await render(<GymSelector memberships={GYMS} emptyCopy="" />);
  await choose("North");
  // The summary is the first thing `switchGym` waits for, so an untouched mock means that no
  // switch began.
  expect(summary).not.toHaveBeenCalled();
  expect(screen.queryByRole("button", { name: "East" })).toBeNull();
});
