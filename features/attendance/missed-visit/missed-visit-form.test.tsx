/*
 * Plays whole recordings through MissedVisitForm the way a user meets it, finding fields by label
 * and buttons by name. The stubbed onRecord files each request in `sent` and takes its outcome
 * from `answers`, so a test scripts the server by listing failures in order. The cases follow one
 * request through retries, a remount, the outbox and a changed assignment, then turn to closing
 * and to the change of day.
 */
import { act, fireEvent, render, screen } from "@testing-library/react-native";
import { OfflineGateError } from "@/data/outbox/offline-save-rights";
import { Place } from "@/testing/bar-place";
import { MissedVisitForm } from "./missed-visit-form";
import type { MissedVisitInput } from "./missed-visit-rules";

// Fixes the state of a kept recording at "waiting", which the form shows as saved on this phone.
jest.mock("@/data/outbox/outbox-db", () => ({ readKeptState: async () => "waiting" }));
jest.mock("@/platform/page/announce", () => ({ announce: jest.fn() }));

const BRANCH = { id: "branch-1", name: "Marine Drive" };
// A name that this machine's calendar does not know counts as UTC.
const CONTEXT = {
  assignmentId: "assignment-1",
  businessTimezone: "Mars/Olympus",
  canRecordRetrospective: true,
  retrospectiveBusinessWide: true,
  retrospectiveBranchIds: [],
};

let sent: MissedVisitInput[] = [];
let answers: unknown[] = [];
const onClose = jest.fn();
const onOfflineSave = jest.fn();

/**
 * The running test's name serves as the member id, so an attempt that one test leaves held is not
 * offered to the next. `change` is spread last and can replace any prop above it.
 */
const form = (change: object = {}) => (
  <Place name="sheet">
    <MissedVisitForm
      accountId="account"
      businessId="gym"
      memberId={expect.getState().currentTestName!}
      memberName="Asha Rao"
      branches={[BRANCH]}
      context={CONTEXT}
      onRecord={async (request) => {
        // Filed before the outcome is known, so that failed requests are in the list too.
        sent.push(request);
        const answer = answers.shift();
        // An empty queue yields undefined, which stands for success; a test lists only the
        // failures that come first.
        if (answer) throw answer;
        return { arrivedAt: request.arrivedAt, branchId: request.branchId, retrospectiveReason: request.reason };
      }}
      onClose={onClose}
      {...change}
    />
  </Place>
);

const press = (name: string) => fireEvent.press(screen.getByRole("button", { name }));
/**
 * False for a button that is enabled and also for one that is not on the screen.
 */
const isOff = (name: string) => screen.queryByRole("button", { name, disabled: true }) !== null;

async function fillIn() {
  await fireEvent.press(screen.getByRole("radio", { name: "Yesterday" }));
  // Typed without a colon; the form reads it as 09:30.
  await fireEvent.changeText(screen.getByLabelText("Attested arrival time, 24-hour HH:MM"), "930");
  await fireEvent.changeText(screen.getByLabelText("Reason for the missed visit"), "The desk was busy");
}

beforeEach(() => {
  [sent, answers] = [[], []];
  onClose.mockReset();
  // The reset also clears a rejection that an earlier test queued, after which saving on the phone
  // succeeds again by default.
  onOfflineSave.mockReset().mockResolvedValue(undefined);
});
// One test runs on fake timers; the others need the real clock back.
afterEach(() => jest.useRealTimers());

test("a recording that neither answer nor outbox settled keeps its key through later refusals", async () => {
  // The first press gets no answer, the first retry a 401, and the second retry succeeds because
  // the queue is empty.
  answers = [new Error("The server did not answer"), { status: 401 }];
  // The outbox must refuse too, or the recording would be settled there and nothing would be left
  // to retry.
  onOfflineSave.mockRejectedValueOnce(new OfflineGateError("Another gym is open on this phone."));
  await render(form({ onOfflineSave }));
  await fillIn();
  await press("Record missed visit");
  expect(screen.getByText("Another gym is open on this phone.")).toBeTruthy();
  expect(screen.getByText(/^The first request may already have recorded this visit/)).toBeTruthy();
  await press("Retry same recording");
  expect(screen.getByText(/^Your session has ended/)).toBeTruthy();
  await screen.unmount();

  await render(form({ onOfflineSave }));
  // Nothing was typed into this second form: the time comes from the attempt that outlived the
  // first.
  expect(screen.getByLabelText("Attested arrival time, 24-hour HH:MM").props.value).toBe("09:30");
  await press("Retry same recording");
  expect(screen.getByText("Missed visit recorded")).toBeTruthy();
  // Three requests were sent. One distinct JSON text among them proves that the key and all the
  // other fields stayed the same.
  expect(new Set(sent.map((request) => JSON.stringify(request))).size).toBe(1);
  expect(isOff("Record missed visit")).toBe(false);
});

test("an unanswered recording goes to the outbox under the same request, and the form is done", async () => {
  answers = [{ status: 503 }];
  await render(form({ onOfflineSave }));
  await fillIn();
  await press("Record missed visit");
  expect(onOfflineSave).toHaveBeenCalledWith(sent[0]);
  expect(screen.getByText("Saved on this phone · will send when online")).toBeTruthy();
  expect(isOff("Record missed visit")).toBe(true);
});

test("after a change of the staff assignment an unconfirmed recording is not sent again, and a new one is asked for twice", async () => {
  // The 503 leaves the recording ambiguous, and the refused retry then moves it to quarantined.
  answers = [{ status: 503 }, { status: 409, data: { error: "staff assignment changed" } }];
  await render(form());
  await fillIn();
  await press("Record missed visit");
  await press("Retry same recording");
  expect(isOff("Retry same recording")).toBe(true);
  // The first press opens the question; the second hits the button of the same name inside it.
  await press("Start a new recording");
  await press("Start a new recording");
  await press("Record missed visit");
  // The third request goes out without filling in the form again, so the draft survives the new
  // start while the key does not.
  expect(sent[2]!.requestKey).not.toBe(sent[0]!.requestKey);
});

test("a back request closes at once, but asks first while a recording is unconfirmed", async () => {
  answers = [{ status: 503 }];
  await render(form());
  await screen.rerender(form({ closeRequests: 1 }));
  expect(onClose).toHaveBeenCalledTimes(1);
  await fillIn();
  await press("Record missed visit");
  await screen.rerender(form({ closeRequests: 2 }));
  expect(onClose).toHaveBeenCalledTimes(1);
  await press("Close and keep the recording");
  expect(onClose).toHaveBeenCalledTimes(2);
});

test("in a form that stands open over midnight the day follows, but not once something was entered", async () => {
  // The unknown zone counts as UTC, so the form opens on 10 March at 23:50. A day later the
  // untouched form has moved to the 11th, "Today". The reason is then entered, so after another
  // day the 11th stays chosen and is now "Yesterday", and 2340 becomes 23:40 on the 11th.
  jest.useFakeTimers({ now: new Date("2031-03-10T23:50:00Z") });
  const nextDay = () => act(async () => jest.advanceTimersByTimeAsync(24 * 3_600_000));
  const isChosen = (day: string) => screen.queryByRole("radio", { name: day, checked: true }) !== null;
  await render(form());
  await nextDay();
  expect(isChosen("Today")).toBe(true);
  await fireEvent.changeText(screen.getByLabelText("Reason for the missed visit"), "The desk was busy");
  await nextDay();
  expect(isChosen("Yesterday")).toBe(true);
  await fireEvent.changeText(screen.getByLabelText("Attested arrival time, 24-hour HH:MM"), "2340");
  await press("Record missed visit");
  expect(sent.map(({ arrivedAt }) => arrivedAt)).toEqual(["2031-03-11T23:40:00.000Z"]);
});
