/*
 * Drives `useToldSave` through three small hooks: a notice form with request keys, a switch
 * without them, and rows that share one hook under different subjects. The sending helpers are the
 * real ones; `send` stands for the server's answer, `rerender` brings newer facts, and fake timers
 * let the time for a repeat run out. The tests then look at the sentence shown, at `onSaved`, at
 * the dialog and at what was sent.
 */
import { act, renderHook } from "@testing-library/react-native";
import { confirmDialog } from "@/platform/page/confirm-dialog";
import { failed, sendAttempt, sendUnkeyed } from "./send-attempt";
import { useToldSave } from "./use-told-save";

jest.mock("@/api/gym-api", () => ({ gymApi: () => ({}) }));
jest.mock("@/platform/page/confirm-dialog", () => ({ confirmDialog: jest.fn(async () => true) }));

type List = readonly string[];
type Form = { list: List; title: string };

/**
 * How long an unclear request can be repeated under its key; moving the clock by this much ends
 * that.
 */
const TEN_MINUTES_MS = 600_000;
const sent: { requestKey: string; title: string }[] = [];
const send = jest.fn();
const look = jest.fn<Promise<List>, []>();
const onSaved = jest.fn();
/** The form's own sentence for an unclear save, where it has one. */
const unclear: { current?: () => string } = {};

/** A form for notices, with the list of those that are there. */
function useNotice({ list, title }: Form) {
  const told = useToldSave<List>({ title: "Notices", facts: list, draft: title, onSaved });
  const save = () =>
    told.run(
      () =>
        sendAttempt({
          accountId: "account",
          businessId: "gym",
          command: "notice",
          entity: title,
          // The title goes into the request and is the draft too, so a changed title is both
          // another request and a form that no longer holds what was sent.
          build: (requestKey) => ({ requestKey, title }),
          send: async (_api, notice) => {
            // Noted before the answer is asked for, so that a request that fails counts as sent as
            // well.
            sent.push(notice);
            return send();
          },
          saved: () => `${title} sent.`,
          refused: () => "Refused.",
          unclear: unclear.current,
          // A count, not a yes or no: with one "Holiday" there before the save, the list has to
          // show two before the save counts as made.
          isThere: (newest: List) => newest.filter((other) => other === title).length,
        }),
      { look },
    );
  return { ...told, save };
}

async function openForm(list: List = []) {
  const { result, rerender, unmount } = await renderHook(useNotice, { initialProps: { list, title: "Holiday" } });
  // Takes `save` from the newest drawing at each press; an older one would still hold the tries
  // and facts of its time.
  const press = () => act(async () => result.current.save());
  return { press, leave: unmount, show: (form: Form) => rerender(form), said: () => result.current.status?.message };
}

/**
 * A repeat of the same request adds no key, so 1 after two presses means that the second one sent
 * the first request again.
 */
const keys = () => new Set(sent.map(({ requestKey }) => requestKey)).size;

beforeEach(() => {
  jest.useFakeTimers();
  // Also drops answers that an earlier test gave to `send` and `look`, so the default for `send`
  // is set again below: no answer, which leaves a save unclear.
  jest.resetAllMocks();
  sent.length = 0;
  unclear.current = undefined;
  send.mockRejectedValue(new Error("no answer"));
});
afterEach(() => {
  // Timers still waiting within that time fire under the fake clock, before the real one returns.
  jest.advanceTimersByTime(TEN_MINUTES_MS);
  jest.useRealTimers();
});

test("an unclear save is repeated as it was, and a refused one is built anew", async () => {
  const { press, said } = await openForm();
  await press();
  expect(said()).toBe("May have been saved — check before retrying. Retry sends the same request.");
  // A refusal of the held request settles it, so the third press builds a new one: one key after
  // two presses, two after three.
  send.mockRejectedValue({ status: 409 });
  await press();
  expect([said(), keys()]).toEqual(["Refused.", 1]);
  send.mockResolvedValue({});
  await press();
  expect([onSaved.mock.calls, keys()]).toEqual([[["Holiday sent."]], 2]);
});

test("a save whose answer got lost counts as saved once the list shows it, unless the form holds something else by then", async () => {
  const { press, show, said } = await openForm();
  await press();
  // The draft is no longer what was sent, so the list proves nothing to this form and the old
  // sentence goes. With the title back, the same list is enough, and the success is handed to
  // `onSaved`, which leaves no status here.
  await show({ list: ["Holiday"], title: "Holidays" });
  expect([said(), onSaved.mock.calls]).toEqual([undefined, []]);
  await show({ list: ["Holiday"], title: "Holiday" });
  expect([said(), onSaved.mock.calls]).toEqual([undefined, [["Holiday sent."]]]);
});

test("whoever has typed on during a save hears that it is unclear, and keeps the text when the list shows what was sent", async () => {
  const { press, show, said } = await openForm();
  const { promise, reject } = Promise.withResolvers();
  send.mockReturnValue(promise);
  await press();
  // The draft changes while the save runs. Its unclear end is then kept as a plain failure without
  // the advice to retry, so a list that shows "Holiday" later cannot report a success and cost the
  // newer text.
  await show({ list: [], title: "Holidays" });
  await act(async () => reject(new Error("no answer")));
  expect(said()).toBe("May have been saved — check before retrying.");
  await show({ list: ["Holiday"], title: "Holidays" });
  expect(onSaved).not.toHaveBeenCalled();
});

test("a try that ended before anything was sent leaves it open what became of the one before", async () => {
  const { result, rerender } = await renderHook(useNotice, { initialProps: { list: [] as List, title: "Holiday" } });
  await act(async () => result.current.save());
  // This failure has no `kind`, so no server has refused anything. Its message is laid over the
  // earlier unclear outcome, which keeps its own check of the facts and can still turn into a
  // success.
  await act(async () => result.current.run(async () => failed("The list could not be checked, so nothing was sent.")));
  expect(result.current.status?.message).toBe("The list could not be checked, so nothing was sent.");
  await rerender({ list: ["Holiday"], title: "Holiday" });
  expect(onSaved.mock.calls).toEqual([["Holiday sent."]]);
});

test("an equal entry from before says nothing of a save whose answer got lost", async () => {
  const { press, show, said } = await openForm(["Holiday"]);
  await press();
  await show({ list: ["Holiday"], title: "Holiday" });
  // The second try keeps the facts from before the first one, a count of 1. The unchanged list
  // therefore proves nothing, and the count of 2 does.
  await press();
  expect([said(), onSaved.mock.calls]).toEqual(["May have been saved — check before retrying. Retry sends the same request.", []]);
  await show({ list: ["Holiday", "Holiday"], title: "Holiday" });
  expect(onSaved.mock.calls).toEqual([["Holiday sent."]]);
});

test("once the same request can't be sent any more, the last one is looked for before another goes out", async () => {
  const { press, said } = await openForm();
  await press();
  await act(async () => jest.advanceTimersByTime(TEN_MINUTES_MS));
  expect(said()).toBe("May have been saved — check before retrying.");
  // With the hold over, `run` looks before it sends. A look that fails stops the try, so one
  // request stays the total; the next look finds the notice and reports it saved, again without
  // sending.
  look.mockRejectedValueOnce(new Error("no answer"));
  await press();
  expect([said(), sent.length]).toEqual(["The last try may have been saved and could not be looked for, so nothing was sent. Try again.", 1]);
  look.mockResolvedValue(["Holiday"]);
  await press();
  expect([onSaved.mock.calls, sent.length]).toEqual([[["Holiday sent."]], 1]);
});

// No `told` means that no dialog opens: the look finds the notice, and `onSaved` gets the success
// although the form has gone. An empty list and a failed look both leave the save unclear.
test.each([
  { found: "is there", list: ["Holiday"], told: undefined },
  { found: "is not there, yet", list: [], told: "May have been saved — check before retrying." },
  { found: "can't be looked for", list: null, told: "May have been saved — check before retrying." },
])("whoever has left the form of an unclear save that $found is told so", async ({ list, told }) => {
  const { press, leave } = await openForm();
  // The form's own sentence claims that nothing was sent. The dialog must not repeat it, since the
  // save may have been made.
  unclear.current = () => "Not sent. Try again.";
  const { promise, reject } = Promise.withResolvers();
  send.mockReturnValue(promise);
  look.mockImplementation(async () => list ?? Promise.reject(new Error("no answer")));
  await press();
  await leave();
  await act(async () => reject({ status: 503 }));
  expect(jest.mocked(confirmDialog).mock.calls[0]?.[0].message).toBe(told);
  expect(onSaved.mock.calls).toEqual(told ? [] : [["Holiday sent."]]);
});

test("what another try is refused for, after the same request can't be sent any more, is told also when that changes the form", async () => {
  const { press, show, said } = await openForm();
  await press();
  await act(async () => jest.advanceTimersByTime(TEN_MINUTES_MS));
  // The look finds nothing, so another request goes out and is refused. As the first one is no
  // longer held, this does not settle it: the outcome stays unclear but carries the `kind` of the
  // refusal, which keeps the sentence through a change of the draft.
  look.mockResolvedValue([]);
  send.mockRejectedValue({ status: 409 });
  await press();
  await show({ list: [], title: "Holidays" });
  expect(said()).toBe("Refused.");
});

/** A switch whose procedure takes no request key; the facts say whether it is on. */
const useSwitch = ({ isOn }: { isOn: boolean }) => {
  const told = useToldSave({ title: "Notices", facts: isOn });
  const ending = { saved: () => "On.", refused: () => "Only the owner may do that.", isThere: (newest: boolean) => newest };
  return { ...told, save: () => told.run(() => sendUnkeyed(send, ending), { typed: "Holiday" }) };
};

test("without a request key, whatever the second try is refused for, the first one counts as saved once the facts show it", async () => {
  const { result, rerender } = await renderHook(useSwitch, { initialProps: { isOn: false } });
  await act(async () => result.current.save());
  // Without a key the second try is a request of its own, so its refusal is shown but leaves the
  // first one open. Once the switch is on, that one counts as saved.
  send.mockRejectedValue({ status: 409 });
  await act(async () => result.current.save());
  expect(result.current.status?.message).toBe("Only the owner may do that.");
  await rerender({ isOn: true });
  expect(result.current.status?.message).toBe("On.");
});

test("a save is spoken of until a colleague has changed what it had left, also where it shows late", async () => {
  send.mockResolvedValue({});
  const { result, rerender } = await renderHook(useSwitch, { initialProps: { isOn: false } });
  await act(async () => result.current.save());
  const said: unknown[] = [];
  // The first `false` is a late reading and clears nothing, because the facts have not shown the
  // save yet. `true` marks it as shown, the next `false` means that somebody has changed it since,
  // and the last `true` does not bring the sentence back.
  for (const isOn of [false, true, false, true]) {
    await rerender({ isOn });
    said.push(result.current.status?.message);
  }
  expect(said).toEqual(["On.", "On.", undefined, undefined]);
});

/** Rows of a list with a button each, of which the server has cancelled some. */
const useRows = ({ cancelled }: { cancelled: List }) => {
  const told = useToldSave<List>({ title: "Notices", facts: cancelled });
  const cancel = (row: string) =>
    told.run(() => sendUnkeyed(send, { saved: () => `${row} cancelled.`, refused: () => `${row} refused.`, isThere: (newest: List) => newest.includes(row) }), {
      subject: row,
    });
  return { ...told, cancel };
};

test("a save that is refused stays so when another one of the same hook turns out to be saved", async () => {
  const { result, rerender } = await renderHook(useRows, { initialProps: { cancelled: [] as List } });
  await act(async () => result.current.cancel("Holiday"));
  send.mockRejectedValue({ status: 409 });
  await act(async () => result.current.cancel("Sale"));
  // Shows the first row as cancelled while the status belongs to the second, whose refusal stays.
  await rerender({ cancelled: ["Holiday"] });
  expect(result.current.status?.message).toBe("Sale refused.");
});

// A 401 alone means that nothing was saved. After an unclear try it leaves that one open, so the
// doubt is told in place of the ended session.
test.each([
  { tries: "the only try", first: null, told: "This was not saved, because your session had ended. Enter it again.\n\nHoliday" },
  { tries: "a try after an unclear one", first: new Error("no answer"), told: "May have been saved — check before retrying.\n\nHoliday" },
])("whoever has signed in again hears what became of $tries, not the form's own words for a refusal", async ({ first, told }) => {
  const { result, unmount } = await renderHook(useSwitch, { initialProps: { isOn: false } });
  // Gets no answer, the default from `beforeEach`, and so leaves an unclear try behind.
  if (first) await act(async () => result.current.save());
  const { promise, reject } = Promise.withResolvers();
  send.mockReturnValue(promise);
  await act(async () => result.current.save());
  await unmount();
  await act(async () => reject({ status: 401 }));
  expect(jest.mocked(confirmDialog).mock.calls[0]?.[0].message).toBe(told);
});
