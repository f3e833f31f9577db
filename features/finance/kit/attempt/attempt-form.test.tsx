/*
 * Drives the attempt form against a service that a test answers by hand: a write waits in
 * `requests` until the test settles it, so a sheet can close or a form be built anew between
 * sending and answer. The outcome then has to reach the right place, which is the host, an alert
 * in the form, the held panel or a dialog. Attempts stay in a store that belongs to no component,
 * so a test must begin with that store emptied. The last block runs the hook for writes without a
 * key by itself, where what is remembered per subject decides the message.
 */
import { act, fireEvent, render, renderHook, screen } from "@testing-library/react-native";
import { NavigationContext } from "expo-router/react-navigation";
import { type ContextType, useState } from "react";
import { View } from "react-native";
import { whenRead } from "@/api/saves";
import { resetStaffLiveRoutes } from "@/api/session-epoch";
import { FinanceField } from "@/features/finance/kit/fields/finance-field";
import { parseRupeesToMinor } from "@/features/finance/kit/fields/parse-rupees";
import { FinanceSheet } from "@/features/finance/kit/records/finance-sheet";
import { confirmDialog } from "@/platform/page/confirm-dialog";
import { ActionButton } from "@/ui/blocks/action-button";
import { AttemptForm, type FormHost, sendPrepared } from "./attempt-form";
import { attemptIdentity, setAttempt } from "./finance-attempt-store";
import { useDirectWrite } from "./use-direct-write";
import { useFinanceAttempt } from "./use-finance-attempt";

// Resolves at once unless a test replaces it for one call, which gives that test a moment after
// the answer in which to take the form away.
jest.mock("@/api/saves", () => ({ whenRead: jest.fn(async () => undefined) }));
// Draws nothing. A dialog counts as told when this mock has been called, so the tests read its
// calls instead of the screen.
jest.mock("@/platform/page/confirm-dialog", () => ({ confirmDialog: jest.fn() }));

type Body = { amountMinor: number };

/**
 * Two mounted forms with these four values share one held attempt, since the store's key is made
 * of nothing else.
 */
const WRITE = { accountId: "account", businessId: "gym", command: "cash-move", targetId: "drawer" };

const requests: { key: string; body: Body; answer: (error?: object) => Promise<void> }[] = [];

/** The service, answering by hand. */
const write = (key: string, body: Body) =>
  new Promise<void>((resolve, reject) => {
    // Only `answer()` without an argument resolves. An empty object is truthy, so `answer({})`
    // rejects as well and stands for a failure that carries no status. The `act` lets React finish
    // its updates before the next expectation.
    requests.push({ key, body, answer: (error) => act(async () => (error ? reject(error) : resolve())) });
  });

function ExpenseForm({ host }: { host: FormHost }) {
  const [amount, setAmount] = useState("");
  const form = useFinanceAttempt<Body>(WRITE);
  const record = () => {
    // Gives minor units, or null for what is no amount: "1,250.50" becomes 125050, and an empty
    // field becomes the problem "Enter an amount."
    const amountMinor = parseRupeesToMinor(amount);
    // Made from the typed text and not from the parsed sum, so the held panel shows "₹1,250.50"
    // with the comma as it was entered.
    const rows = [{ label: "Amount", value: `₹${amount}` }];
    // No remainder is passed, so `sendPrepared` hands over `write` as it is and no look at the
    // records comes before the request.
    sendPrepared(amountMinor === null ? { problem: "Enter an amount." } : { payload: { amountMinor }, rows }, { form, write });
  };
  return (
    <AttemptForm action="Record expense" form={form} write={write} host={host} button={<ActionButton label="Record" onPress={record} />}>
      <FinanceField label="Amount (₹)" value={amount} onChangeText={setAmount} />
    </AttemptForm>
  );
}

function Drawer({ host }: { host: FormHost }) {
  // Only whether the sheet is open is kept here. The typed amount belongs to the form inside, and
  // the attempt to the store, which is how a request survives closing.
  const [open, setOpen] = useState(false);
  return (
    <>
      <ActionButton label="Open" onPress={() => setOpen(true)} />
      <FinanceSheet title="Expense" visible={open} onClose={() => setOpen(false)}>
        <ExpenseForm host={host} />
      </FinanceSheet>
    </>
  );
}

/** For a dialog to come, also on a busy machine: its two waits began earlier and are shorter. */
const longEnough = () => act(() => new Promise((resolve) => setTimeout(() => setTimeout(resolve, 350))));

/**
 * `getByRole` throws unless exactly one button has the name, so a press also proves that the
 * button is there.
 */
const press = (name: string) => fireEvent.press(screen.getByRole("button", { name }));

beforeEach(() => {
  // Emptied in place, because `write` pushes into this same array.
  requests.length = 0;
  // An attempt left unclear by one test would make the next one draw the held panel where it looks
  // for the amount field.
  setAttempt(attemptIdentity(WRITE.accountId, WRITE.businessId, WRITE.command, WRITE.targetId), null);
  jest.mocked(confirmDialog).mockClear();
});

const START_NEW = "I checked the records — start a new request";

test("a write outlives its sheet, and starting anew takes a second press", async () => {
  const host = { onChanged: jest.fn() };
  await render(<Drawer host={host} />);
  await press("Open");
  await press("Record");
  expect(screen.getByRole("alert")).toHaveTextContent("Enter an amount.");
  await fireEvent.changeText(screen.getByLabelText("Amount (₹)"), "1,250.50");
  // Typing alone takes the alert away; nothing has been sent up to here.
  expect(screen.queryByRole("alert")).toBeNull();
  await press("Record");
  expect(screen.getByText("Sending. Wait for the server to answer.")).toBeTruthy();
  // Retry exists only once the state is "ambiguous". While the request is pending, the panel
  // offers no button.
  expect(screen.queryByRole("button", { name: "Retry the same request" })).toBeNull();

  await fireEvent.press(screen.getByLabelText("Close Expense"));
  // The answer comes while the sheet is closed. A 502 does not say whether the money was recorded,
  // so the attempt stays held and the reopened sheet shows its panel.
  await requests[0]!.answer({ status: 502 });
  await press("Open");
  expect(screen.getByText("Record expense — not confirmed as saved")).toBeTruthy();
  expect(screen.getByText("₹1,250.50")).toBeTruthy();
  expect(screen.queryByLabelText("Amount (₹)")).toBeNull();
  // Waits out the time in which a dialog would come. Whoever has reopened the sheet reads the
  // outcome on the panel and must not be told twice.
  await longEnough();
  expect(confirmDialog).not.toHaveBeenCalled();

  // Only arms the panel: the attempt is still held, which the retry on the next line relies on.
  await press("Start a new request");
  await press("Retry the same request");
  await requests[1]!.answer({ status: 502 });
  // A retry has to repeat key and body, or the service could take it for a second expense. The
  // typed 1,250.50 is 125050 in minor units.
  expect([requests[1]!.key, requests[1]!.body]).toEqual([requests[0]!.key, { amountMinor: 125_050 }]);
  expect(host.onChanged).not.toHaveBeenCalled();

  // The first press still counts after the retry.
  await press(START_NEW);
  expect(screen.getByLabelText("Amount (₹)")).toBeTruthy();
  // Starting anew gives the fields back but sends nothing by itself.
  expect(requests).toHaveLength(2);
});

test("a refusal stands under the form with its entries, and a saved write is told once", async () => {
  const host = { onChanged: jest.fn() };
  await render(<ExpenseForm host={host} />);
  await fireEvent.changeText(screen.getByLabelText("Amount (₹)"), "90");
  await press("Record");
  await requests[0]!.answer({ status: 403 });
  expect(screen.getByRole("alert")).toHaveTextContent("You do not have access for this action. Nothing was changed — ask the gym owner to grant it.");
  expect(host.onChanged).not.toHaveBeenCalled();
  // Nothing is typed again before this press, so the second request can only go out if the refused
  // form has kept its "90".
  await press("Record");
  expect(screen.queryByRole("alert")).toBeNull();
  await requests[1]!.answer();
  expect(host.onChanged).toHaveBeenCalledTimes(1);
  // A refused request is over, so the next press gets a new key. Only an attempt of unknown
  // outcome keeps its own.
  expect(requests[1]!.key).not.toBe(requests[0]!.key);
});

const REFUSAL = { status: 409, data: { error: "This cash session is closed." } };

test.each([
  { outcome: "saved", answer: undefined, told: 1, alerts: 0 },
  { outcome: "refused", answer: REFUSAL, told: 0, alerts: 1 },
])("a form that was built anew while a request was under way hears that it was $outcome", async ({ answer, told, alerts }) => {
  // Two separate hosts, so that it can be told apart which of them heard of the outcome.
  const [left, current] = [1, 2].map(() => ({ onChanged: jest.fn() }));
  const { rerender } = await render(<ExpenseForm key="left" host={left!} />);
  await fireEvent.changeText(screen.getByLabelText("Amount (₹)"), "90");
  await press("Record");
  // The other `key` makes React discard the first form and build a second, which finds the pending
  // attempt under the same identity.
  await rerender(<ExpenseForm key="current" host={current!} />);
  await requests[0]!.answer(answer);
  expect(current!.onChanged).toHaveBeenCalledTimes(told);
  // It may have closed a sheet in which something else is being typed by now.
  expect(left!.onChanged).not.toHaveBeenCalled();
  expect(screen.queryAllByRole("alert")).toHaveLength(alerts);
});

test.each([
  { outcome: "saved", answer: undefined, title: null, says: "" },
  { outcome: "refused", answer: REFUSAL, title: "Record expense — refused", says: /This cash session is closed\.\n\nAmount: ₹90$/ },
  { outcome: "unclear", answer: {}, title: "Record expense — not confirmed as saved", says: /open the form again\.\n\nAmount: ₹90$/ },
])("whoever closes the sheet while it sends is told unless it was saved: $outcome", async ({ answer, title, says }) => {
  await render(<Drawer host={{ onChanged: jest.fn() }} />);
  await press("Open");
  await fireEvent.changeText(screen.getByLabelText("Amount (₹)"), "90");
  await press("Record");
  await fireEvent.press(screen.getByLabelText("Close Expense"));
  await requests[0]!.answer(answer);
  await longEnough();
  // Compares the whole list of calls, so a second dialog would fail as well. The patterns end with
  // the frozen rows after a blank line, which name the write to somebody who no longer sees the
  // form.
  expect(jest.mocked(confirmDialog).mock.calls).toEqual(title ? [[{ title, message: expect.stringMatching(says), confirmLabel: "OK" }]] : []);
});

test.each([
  { outcome: "saved", answer: undefined, title: null, told: 1, alerts: 0 },
  { outcome: "refused", answer: REFUSAL, title: "Record expense — refused", told: 0, alerts: 1 },
])("a form behind another screen hears that it was $outcome, and whoever is elsewhere is told unless it was saved", async ({ answer, title, told, alerts }) => {
  // The form stays mounted while its screen reports that it has no focus. Being shown and being in
  // front are separate questions, and this sets only the second to no.
  const screenBehind = { isFocused: () => false, addListener: () => () => {} } as unknown as ContextType<typeof NavigationContext>;
  const host = { onChanged: jest.fn() };
  await render(
    <NavigationContext value={screenBehind}>
      <ExpenseForm host={host} />
    </NavigationContext>,
  );
  await fireEvent.changeText(screen.getByLabelText("Amount (₹)"), "90");
  await press("Record");
  await requests[0]!.answer(answer);
  await longEnough();
  // The form still hears of the outcome, although nobody is looking at it; the dialog for whoever
  // is elsewhere comes in addition.
  expect([host.onChanged.mock.calls.length, screen.queryAllByRole("alert").length]).toEqual([told, alerts]);
  expect(jest.mocked(confirmDialog).mock.calls.map(([dialog]) => dialog.title)).toEqual(title ? [title] : []);
});

test("a refusal after a lost answer is not called one, since the first request may have been saved", async () => {
  await render(<Drawer host={{ onChanged: jest.fn() }} />);
  await press("Open");
  await fireEvent.changeText(screen.getByLabelText("Amount (₹)"), "90");
  await press("Record");
  // Without a status it stays open whether the first request was saved, so the attempt becomes
  // ambiguous and can be retried.
  await requests[0]!.answer({});
  await press("Retry the same request");
  await fireEvent.press(screen.getByLabelText("Close Expense"));
  // A 401 refuses the retry but settles nothing about the first request, so the title must stay
  // "not confirmed as saved".
  await requests[1]!.answer({ status: 401 });
  await longEnough();
  const message = expect.stringMatching(/An earlier attempt may already have been saved/);
  expect(jest.mocked(confirmDialog).mock.calls).toEqual([[{ title: "Record expense — not confirmed as saved", message, confirmLabel: "OK" }]]);
});

test("a refusal is told although the newest records take its form away", async () => {
  const { rerender } = await render(<ExpenseForm host={{ onChanged: jest.fn() }} />);
  await fireEvent.changeText(screen.getByLabelText("Amount (₹)"), "90");
  await press("Record");
  // Removes the form after the 403 has come but before the wait for the newest records is over, so
  // there is no form left to show the alert.
  jest.mocked(whenRead).mockImplementationOnce(async () => void rerender(<View />));
  await requests[0]!.answer({ status: 403 });
  await longEnough();
  expect(confirmDialog).toHaveBeenCalledTimes(1);
});

test.each([
  { closes: "the end of the session", close: resetStaffLiveRoutes, dialogs: 1 },
  { closes: "somebody who has read it", close: () => {}, dialogs: 0 },
])("an unclear outcome is told $dialogs more times after $closes has closed its form", async ({ close, dialogs }) => {
  const { rerender } = await render(<ExpenseForm host={{ onChanged: jest.fn() }} />);
  await fireEvent.changeText(screen.getByLabelText("Amount (₹)"), "90");
  await press("Record");
  jest.mocked(whenRead).mockImplementationOnce(async () => {
    // Must come before the form is removed: only then does the removal count as the work of the
    // ended session and not of a reader.
    close();
    await rerender(<View />);
  });
  await requests[0]!.answer({});
  await longEnough();
  expect(confirmDialog).toHaveBeenCalledTimes(dialogs);
});

describe("a write without a request key", () => {
  const EARLIER = /An earlier attempt may already have been saved/;
  const ended = { status: 409, data: { error: "This count has ended." } };

  // Each try is a subject and the failure it ends with. An unclear try marks its own subject:
  // after "count" fails with `{}`, a 409 for "next count" gives its plain reason, while a later
  // 409 for "count" still warns of the earlier attempt.
  test.each([
    { rule: "says why it is refused", tries: [["count", ended]], says: /This count has ended\.$/ },
    { rule: "is not saved when it is refused alone", tries: [["count", { status: 401 }]], says: /nothing is shown as saved\.$/ },
    {
      rule: "may be saved whatever the next try is refused for",
      tries: [
        ["count", {}],
        ["count", { status: 401 }],
      ],
      says: EARLIER,
    },
    {
      rule: "may be saved whatever the third try is refused for",
      tries: [
        ["count", {}],
        ["count", ended],
        ["count", { status: 403 }],
      ],
      says: EARLIER,
    },
    {
      rule: "says nothing of another record's",
      tries: [
        ["count", {}],
        ["next count", ended],
      ],
      says: /This count has ended\.$/,
    },
    {
      rule: "is remembered beside another record's",
      tries: [
        ["count", {}],
        ["next count", ended],
        ["count", ended],
      ],
      says: EARLIER,
    },
  ] as const)("$rule", async ({ tries, says }) => {
    // One hook serves the whole row, since what it remembers between tries is what is being
    // tested.
    const { result } = await renderHook(() => useDirectWrite("Complete count", { onChanged: jest.fn() }));
    // Awaited one by one, so each failure is in before the next try starts. The expectation sees
    // only the message of the last.
    for (const [subject, failure] of tries) await act(async () => result.current.run(() => Promise.reject(failure), [], subject));
    expect(result.current.failure?.message).toMatch(says);
  });
});
