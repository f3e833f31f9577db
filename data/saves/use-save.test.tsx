/*
 * Renders `useSave` in a form whose save ends when the test says so, and checks whether its
 * problem stands in the form or goes to a dialog. `openForm` starts the save at once; the test
 * then moves the form, the session or both, and gives the end. The staff session outlives a single
 * test, so a test that ends or invalidates it sets it up again in its last steps.
 */
import { act, renderHook } from "@testing-library/react-native";
import { NavigationContext } from "expo-router/react-navigation";
import type { ContextType } from "react";
import { endStaffSession, establishStaffSession, invalidateStaffSession, nameStaff } from "@/api/session-epoch";
import { confirmDialog } from "@/platform/page/confirm-dialog";
import { countSavesUnderWay } from "./saves-under-way";
import { type SaveProblem, useSave } from "./use-save";

jest.mock("@/platform/page/confirm-dialog", () => ({ confirmDialog: jest.fn(async () => true) }));

const dialog = jest.mocked(confirmDialog);
// Empties the list of calls but keeps the mocked answer, so that a count of dialogs belongs to one
// test.
beforeEach(() => dialog.mockClear());

/** A form on a screen that can go behind another one, with the end of its save given by hand. */
async function openForm() {
  const screen = { isInFront: true };
  // Reads `screen` at each call, so that a test can put the form behind another one without
  // drawing it anew.
  const navigation = { isFocused: () => screen.isInFront, addListener: () => () => {} } as unknown as ContextType<typeof NavigationContext>;
  const end = Promise.withResolvers<SaveProblem | null>();
  const { result, rerender, unmount } = await renderHook(({ about }: { about: string }) => useSave({ title: "Edit member", about }), {
    initialProps: { about: "Asha Rao" },
    wrapper: ({ children }) => <NavigationContext value={navigation}>{children}</NavigationContext>,
  });
  // The save notes the subject and the staff shift as it starts, so a test that needs a certain
  // session has to name the staff before it opens the form.
  await act(async () => result.current.save(() => end.promise));
  return { screen, rerender, unmount, end: (problem: SaveProblem | null) => act(async () => end.resolve(problem)), shown: () => result.current.problem };
}

type Form = Awaited<ReturnType<typeof openForm>>;

test("a problem stands in the form, for as long as somebody can read it there", async () => {
  const form = await openForm();
  await form.end("Not saved.");
  expect([form.shown(), dialog.mock.calls]).toEqual(["Not saved.", []]);
});

test("a problem is told if the newest data take its form away with it", async () => {
  const form = await openForm();
  let looks = 0;
  // `tellProblem` looks twice, before and after a timeout of zero. Here the first look finds the
  // form in front and the later ones do not, as if the newest data had closed it in between.
  Object.defineProperty(form.screen, "isInFront", { get: () => looks++ === 0 });
  await form.end("Not saved.");
  // Outlasts that timeout; the end of the save alone would not wait for it.
  await act(() => new Promise((resolve) => setTimeout(resolve, 5)));
  expect(dialog).toHaveBeenCalledTimes(1);
});

const UNCLEAR = "May have been saved. Retry sends the same request.";

// Behind another screen the form is still about the same member, so the problem is also set there.
// After an unmount nothing is drawn any more, and for the next member it is not set, so both show
// the empty text from the start of the save. The dialog names Asha Rao in each case, because the
// subject was taken when the save began.
test.each([
  { left: "for another screen or tab", leave: ({ screen }: Form) => Object.assign(screen, { isInFront: false }), shown: UNCLEAR },
  { left: "for good", leave: ({ unmount }: Form) => unmount(), shown: "" },
  { left: "for the next member's", leave: ({ rerender }: Form) => rerender({ about: "Vikram Shah" }), shown: "" },
])("whoever has left the form $left is told by a dialog, with the name and what was typed, but of no retry", async ({ leave, shown }) => {
  const form = await openForm();
  await leave(form);
  await form.end({ message: UNCLEAR, typed: "Called, no answer" });
  expect(form.shown()).toBe(shown);
  expect(dialog.mock.calls).toEqual([[{ title: "Edit member", message: "Asha Rao: May have been saved.\n\nCalled, no answer", confirmLabel: "OK" }]]);
});

test.each([
  { rule: "its author, once they are back", next: "owner", told: 1 },
  { rule: "nobody who signs in in their place", next: "reception", told: 0 },
])("what was typed before a session ran out is told to $rule", async ({ next, told }) => {
  nameStaff("owner");
  establishStaffSession();
  const form = await openForm();
  await form.unmount();
  // The shift taken at the start of the save is compared once the staff are known again. The owner
  // comes back to the same shift and is told; reception gets another one, and the typed text is
  // dropped.
  invalidateStaffSession();
  await form.end({ message: UNCLEAR, typed: "Called, no answer" });
  expect(dialog).not.toHaveBeenCalled();
  await act(async () => nameStaff(next));
  expect(dialog).toHaveBeenCalledTimes(told);
  establishStaffSession();
});

const TO_SIGN_IN = "Your session has ended. Sign in again to continue.";

// A plain string has no `kind` and is told as it is, like a conflict. "unauthorized" gives way to
// the sentence on the ended session, unless `mayBeSaved` is set: that is asked first, so the last
// row hears of the doubt instead.
test.each<{ save: string; end: SaveProblem; told: string }>([
  {
    save: "refused for want of a session",
    end: { message: TO_SIGN_IN, kind: "unauthorized" },
    told: "Asha Rao: This was not saved, because your session had ended. Enter it again.",
  },
  { save: "refused for another reason", end: { message: "This visit was changed.", kind: "conflict" }, told: "Asha Rao: This visit was changed." },
  { save: "that was made in part", end: "1 granted, 1 refused (of 2)", told: "Asha Rao: 1 granted, 1 refused (of 2)" },
  {
    save: "that may have been made by an earlier try",
    end: { message: TO_SIGN_IN, kind: "unauthorized", mayBeSaved: true },
    told: "Asha Rao: May have been saved — check before retrying.",
  },
])("whoever has signed in again is not sent to sign in, but hears what became of a save $save", async ({ end, told }) => {
  nameStaff("owner");
  establishStaffSession();
  const form = await openForm();
  invalidateStaffSession();
  await form.unmount();
  await form.end(end);
  await act(async () => nameStaff("owner"));
  expect(dialog.mock.calls.map(([{ message }]) => message)).toEqual([told]);
  establishStaffSession();
});

test("a sign-out ends what was to be told, also to its author", async () => {
  nameStaff("owner");
  const form = await openForm();
  await form.unmount();
  // Unlike a session that ran out, a sign-out cuts the tie to the author: the same name afterwards
  // does not bring the dialog back.
  endStaffSession();
  await form.end({ message: UNCLEAR, typed: "Called, no answer" });
  await act(async () => nameStaff("owner"));
  establishStaffSession();
  expect(dialog).not.toHaveBeenCalled();
});

test("a save counts as under way for whoever sends it, unless this phone holds it already", async () => {
  const form = await openForm();
  const { result } = await renderHook(() => useSave({ title: "Needs attention", isKept: true }));
  const sent = Promise.withResolvers<null>();
  await act(async () => result.current.save(() => sent.promise));
  // Two saves are running, but the one with `isKept` is not counted, so the form's own makes 1.
  // The sign-out brings this to 0 although neither has an answer yet.
  expect(countSavesUnderWay()).toBe(1);
  endStaffSession();
  expect(countSavesUnderWay()).toBe(0);
  await form.end(null);
  await act(async () => sent.resolve(null));
  nameStaff("owner");
});

test("nothing is told of a save that went well", async () => {
  const form = await openForm();
  form.screen.isInFront = false;
  await form.end(null);
  expect(dialog).not.toHaveBeenCalled();
});
