/*
 * Checks how refused saves are listed and settled, with the phone's outbox replaced by mocks. The
 * tests up to the table mount NeedsAttentionBody in a router, and what they see depends on the
 * list that the mocked read answers with at that moment. As useRefusedSaves reads the list again
 * after a retry or a discard, a test has to set the next list before it lets the action finish.
 * The table at the end needs no outbox: it renders one RefusedCard per row and looks for its
 * texts.
 */
import "@shopify/flash-list/jestSetup";
import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { renderRouter } from "expo-router/testing-library";
import type { CommonRefusal } from "@/contracts/fields/refusals";
import { missedVisit } from "@/data/outbox/kinds/missed-visit";
import { discardOutboxEntry, readOutboxOrFail, retryOutboxEntry } from "@/data/outbox/outbox-db";
import type { OutboxItem } from "@/data/outbox/outbox-item";
import { NOT_ENTITLED_AT_ARRIVAL_COPY } from "@/data/outbox/replay-refusals";
import { Screen } from "@/features/frame/screen";
import { NeedsAttentionBody } from "./needs-attention-body";
import { RefusedCard } from "./refused-card";

jest.mock("@/data/outbox/outbox-db", () => ({ readOutboxOrFail: jest.fn(), retryOutboxEntry: jest.fn(), discardOutboxEntry: jest.fn() }));
// With no reader there are no names, so whatever a card says of its member here comes from the
// save itself.
jest.mock("@/data/local/readers", () => ({ withScopeReader: async () => null }));
jest.mock("@/features/shell/sync/live-sync-header", () => ({ LiveSyncHeader: () => null }));
jest.mock("@/features/shell/sync/staff-sync", () => ({ useStaffSync: () => null }));
jest.mock("./attention-panel", () => ({ AttentionPanel: () => null }));

/**
 * The member id is longer than the eight characters that a card shows of it: "0123456789ab"
 * becomes "Member 01234567…".
 */
const CHECK_IN: OutboxItem = {
  id: "one",
  kind: "checkIn",
  payload: { memberId: "0123456789ab" },
  occurredAt: "2031-03-01T09:00:00.000Z",
  createdAt: 1,
  attempts: 1,
  state: "needsAttention",
  lastError: "member is archived",
  serverRef: "",
};
/**
 * Differs from the check-in in id and kind alone, so both cards give the same reason and have the
 * same buttons. Tests tell them apart by their order.
 */
const CASH: OutboxItem = { ...CHECK_IN, id: "two", kind: "cashReport" };

/** What the phone says of a missed visit that has waited for nine days. */
const TOO_OLD = missedVisit.tooOld!({ ...CHECK_IN, payload: {} }, { nowMs: Date.parse("2031-03-10T09:00:00Z"), timeZone: null })!;

const readOutbox = jest.mocked(readOutboxOrFail);
/**
 * The answer holds for all later reads until it is set again, which lets one call serve both the
 * first read and the one after an action.
 */
const phoneHolds = (...items: OutboxItem[]) => readOutbox.mockResolvedValue(items);
const open = () =>
  renderRouter({
    index: () => (
      <Screen kind="list" title="Needs attention">
        <NeedsAttentionBody accountId="account" businessId="gym" />
      </Screen>
    ),
  });
/**
 * `card` counts the buttons that bear this name at the moment, not the cards. Once the first
 * card's button has changed its label, index 0 means the next card's.
 */
const press = (name: string, card = 0) => fireEvent.press(screen.getAllByRole("button", { name })[card]!);
/**
 * The labels in screen order. "Retrying…" and "Discarding…" match the pattern too, so a button
 * that is at work stays in the list. Without `state`, resting buttons are listed along with the
 * others.
 */
const settlingButtons = (state?: { disabled: boolean }) =>
  screen.queryAllByRole("button", { name: /Retry|Discard|Keep/, ...state }).map((button) => button.props.accessibilityLabel ?? button.props["aria-label"]);

beforeEach(() => {
  // The reset drops recorded calls and answers left by the test before, which would spoil the call
  // counts. It also removes the implementation, hence the new resolved answer. The mocked read is
  // not reset here: each test that opens the screen sets its own list.
  for (const operation of [retryOutboxEntry, discardOutboxEntry]) jest.mocked(operation).mockReset().mockResolvedValue();
});

test("while one save is sent again every card's buttons rest, and its card stays until it is known what came of it", async () => {
  phoneHolds(CHECK_IN, CASH);
  await open();
  // Held open by hand, so that the screen can be looked at while the retry is still under way.
  const sending = Promise.withResolvers<void>();
  jest.mocked(retryOutboxEntry).mockReturnValue(sending.promise);
  await press("Retry same save");
  // The first card says "Retrying…" by now, so this press lands on the cash report's button. That
  // one is disabled, which is why a single call is counted below.
  await press("Retry same save");
  expect(settlingButtons({ disabled: true })).toEqual(["Retrying…", "Discard…", "Retry same save", "Discard…"]);
  expect(retryOutboxEntry).toHaveBeenCalledTimes(1);

  // Set before the promise resolves, because the list is read as soon as the retry is over. A
  // pending save is no longer a refused one, so its card goes and the two buttons of the cash
  // report remain.
  phoneHolds({ ...CHECK_IN, state: "pending", lastError: "" }, CASH);
  await act(async () => sending.resolve());
  expect(settlingButtons({ disabled: false })).toEqual(["Retry same save", "Discard…"]);
  expect(screen.queryByText("Check-in")).toBeNull();
});

// The retry itself succeeds here, as the mock resolves. The refusal shows only in the list read
// afterwards, where the same save still needs attention, and the alert takes its reason from
// there.
test("a save that is refused once more says so, though its card looks as before", async () => {
  phoneHolds(CHECK_IN);
  await open();
  await press("Retry same save");
  expect(screen.getByRole("alert")).toHaveTextContent("Refused again: member is archived");
});

test("a save is discarded only after a question, which stays open when it fails", async () => {
  phoneHolds(CHECK_IN, CASH);
  await open();
  await press("Discard…", 0);
  // The first card is asking by now and has no "Discard…" left, so index 0 is the second card's.
  // Only one id can be under question at a time, so asking about the second closes the question on
  // the first.
  await press("Discard…", 0);
  expect(settlingButtons()).toEqual(["Retry same save", "Discard…", "Discard this save", "Keep it"]);
  expect(discardOutboxEntry).not.toHaveBeenCalled();

  // Fails once; the next call gets the resolved answer from beforeEach again. A failed discard
  // returns before the question is cleared, so "Discard this save" is still there for the second
  // press.
  jest.mocked(discardOutboxEntry).mockRejectedValueOnce(new Error("locked"));
  await press("Discard this save");
  expect(screen.getByRole("alert")).toHaveTextContent("Discard failed on this phone. Try again.");
  phoneHolds(CHECK_IN);
  await press("Discard this save");
  // Discarding is handed the whole save, whereas a retry gets its id alone. The second argument
  // must be the very object that the list held.
  expect(jest.mocked(discardOutboxEntry).mock.lastCall?.[1]).toBe(CASH);
  expect(settlingButtons()).toEqual(["Retry same save", "Discard…"]);
  expect(screen.queryByRole("alert")).toBeNull();
});

test("all is clear only once the saves were read and none is refused", async () => {
  // An empty list of refused saves proves nothing while the read is pending or after it failed, so
  // both states are checked before any list arrives.
  const reading = Promise.withResolvers<OutboxItem[]>();
  readOutbox.mockReturnValue(reading.promise);
  await open();
  expect(screen.queryByText("All clear")).toBeNull();
  await act(async () => reading.reject(new Error("locked")));
  expect(screen.getByText("Unsent saves could not be read")).toBeTruthy();
  expect(screen.queryByText("All clear")).toBeNull();

  phoneHolds(CHECK_IN);
  await press("Try again");
  expect(screen.getByText("member is archived")).toBeTruthy();
  // The save still waits to be sent, yet the screen is clear: only refused saves count, and a list
  // of one is far below the limit.
  phoneHolds({ ...CHECK_IN, state: "pending" });
  await press("Retry same save");
  expect(screen.getByText("All clear")).toBeTruthy();
});

test("behind as many waiting saves as the phone lists, a refused one may stand: nothing is called clear", async () => {
  // With 200 pending saves the list is as long as it can get, and isAllClear asks for fewer than
  // that. With 199 the same screen would say "All clear".
  phoneHolds(...Array.from({ length: 200 }, (_, index): OutboxItem => ({ ...CHECK_IN, id: String(index), state: "pending" })));
  await open();
  expect(screen.getByRole("button", { name: "Back to live staff home" })).toBeTruthy();
  expect(screen.queryByText("All clear")).toBeNull();
});

// Each row lays its fields over CHECK_IN, and a payload replaces the whole one beneath it: a row
// without a payload keeps the member id, a row with one has only what it lists. Date patterns end
// after the day, leaving the clock time open. Amounts are in minor units, so 450000 in INR reads
// "₹4,500.00". An id such as "local:new" was made on the phone and tells staff nothing, so the
// kind's label stands in for it.
test.each([
  { rule: "a save holds no name, so the member's id stands for it", save: {}, shows: [/^Member 01234567… · 1 Mar 2031, /, "member is archived"] },
  {
    rule: "a new member has no id yet, and their number and address stand nowhere else",
    save: { kind: "addMember", payload: { displayName: "Asha", phone: "+919800000001", email: "asha@example.com" } },
    shows: [/^New member · 1 Mar 2031, /, "+919800000001", "asha@example.com"],
  },
  {
    rule: "nor does anybody know how much it was that a new member paid",
    save: {
      kind: "cashReport",
      payload: {
        memberId: "local:new",
        amountMinor: 450000,
        currency: "INR",
        reportedMoneyAt: "2031-02-27T09:00:00.000Z",
        reportedExternalReference: "Slip 12",
      },
    },
    shows: [/^Cash report · 1 Mar 2031, /, "₹4,500.00", /^27 Feb 2031, /, "Slip 12"],
  },
  {
    rule: "what an older version has not stored is left out",
    save: { kind: "cashReport", payload: { memberId: "0123456789ab", amountMinor: 450000, reportedMoneyAt: null } },
    shows: [/^Member 01234567… · /, "₹4,500.00"],
    hides: ["Money sent", "Reference"],
  },
  {
    rule: "a missed visit has its reason",
    save: { kind: "missedVisit", payload: { memberId: "m", reason: "The desk was busy" } },
    shows: ["The desk was busy"],
  },
  { rule: "what is missing is said", save: { occurredAt: "", lastError: "" }, shows: [/ · unknown time$/, "Not recorded"] },
  {
    rule: "beside a cause alone stands what helps",
    save: { kind: "addMember", lastError: "member number is already taken" },
    shows: ["Add the member again with another number, then discard this save."],
  },
  {
    rule: "a visit that a colleague has taken back needs no check-out",
    save: { kind: "checkOut", lastError: "an invalidated visit cannot be checked out" },
    shows: ["Nothing is left to send: discard this save."],
  },
  {
    rule: "a right that was taken back can be given again",
    save: { kind: "cashReport", lastError: "you do not have the right to do this" satisfies CommonRefusal },
    shows: ["Retry once an owner has given this account the right, or discard."],
  },
  {
    rule: "a mistyped year is put right in a new report",
    save: { kind: "cashReport", lastError: "Money cannot be dated in the future." },
    shows: [
      "Money cannot be dated in the future.",
      "Fix the phone’s date and time if they are wrong. Record the payment again with the right date, then discard this save.",
    ],
  },
  {
    rule: "before a visit is recorded a second time, staff look whether the first one is there",
    save: { kind: "missedVisit", lastError: TOO_OLD },
    shows: ["It may already be recorded — check the member’s visits online before recording again."],
  },
  { rule: "a membership can still be put right", save: { lastError: "Member NOT ACTIVE at arrival" }, shows: [NOT_ENTITLED_AT_ARRIVAL_COPY] },
  {
    rule: "money needs no membership",
    save: { kind: "cashReport", lastError: "not active at arrival" },
    shows: ["not active at arrival"],
    hides: [NOT_ENTITLED_AT_ARRIVAL_COPY],
  },
] as { rule: string; save: Partial<OutboxItem>; shows: (string | RegExp)[]; hides?: string[] }[])("$rule", async ({ save, shows, hides = [] }) => {
  const nothing = () => undefined;
  const actions = { onRetry: nothing, onDiscard: nothing, onConfirmDiscard: nothing, onKeep: nothing };
  // No name is passed, so the card has to describe the save from its payload, and with
  // `confirming` false the question does not add to the texts.
  await render(
    <RefusedCard item={{ ...CHECK_IN, ...save }} memberName={null} branchName={null} busy={false} busyAny={false} confirming={false} {...actions} />,
  );
  // getByText throws on no match and on several, so each text must stand on the card exactly once.
  for (const text of shows) expect(screen.getByText(text)).toBeTruthy();
  for (const text of hides) expect(screen.queryByText(text)).toBeNull();
});
