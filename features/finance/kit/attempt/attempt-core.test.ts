/*
 * Checks how one money write is sent, held, retried and given up. openForm makes two cores with
 * the same identity, the second standing for another screen, and a write whose promise the test
 * settles by hand, so the states between sending and answering can be looked at. The attempt lives
 * in a shared store, while failure and validation belong to each core. The last tests look at the
 * sorting of errors and at the server's sentence on their own.
 */
import { createFinanceAttemptCore, FINANCE_WRITE_TIMEOUT_MS, type FinanceWrite } from "./attempt-core";
import { setAttempt } from "./finance-attempt-store";
import { classifyWriteError, serverDetailForWrite } from "./write-failure";

type Body = { amountMinor: number };

const ROWS = [{ label: "Amount", value: "₹500" }];
const MAY_BE_SAVED = "An earlier attempt may already have been saved — check the records before trying again.";

let target = 0;

/** Each call is noted with its key and body, and is answered when the test says so. */
function openForm() {
  // A fresh target gives a fresh identity; an attempt left held by one test would otherwise make
  // send answer "ambiguous" in the next.
  target += 1;
  const identity = { accountId: "account", businessId: "gym", command: "cash-move", targetId: `session-${target}` };
  // answer() without an argument resolves the write, with an error it rejects it.
  const calls: { key: string; body: Body; answer: (error?: unknown) => void }[] = [];
  const write: FinanceWrite<Body> = (key, body) =>
    new Promise((resolve, reject) => calls.push({ key, body, answer: (error) => (error === undefined ? resolve(null) : reject(error)) }));
  return { calls, write, form: createFinanceAttemptCore<Body>(identity), otherForm: createFinanceAttemptCore<Body>(identity) };
}

afterEach(() => jest.useRealTimers());

test("a double tap sends one request, and another screen of the same write sends none", async () => {
  const { calls, write, form, otherForm } = openForm();
  // send stores the attempt and calls write before it first waits, so calls[0] is there without an
  // await.
  const first = form.send({ amountMinor: 500 }, ROWS, write);
  // Here "ambiguous" means that an attempt was held already and nothing was sent, although the
  // first one is still pending.
  expect(await form.send({ amountMinor: 500 }, ROWS, write)).toBe("ambiguous");
  expect(await otherForm.send({ amountMinor: 700 }, ROWS, write)).toBe("ambiguous");
  expect(await otherForm.retry(write)).toBe("pending");
  expect(otherForm.attempt).toMatchObject({ payload: { amountMinor: 500 }, rows: ROWS, state: "pending" });
  calls[0]!.answer();
  // Array elements are evaluated in order, so the count and the attempt are read after the first
  // send has settled.
  expect([await first, calls.length, otherForm.attempt]).toEqual(["ok", 1, null]);
});

test("after a lost answer the same key and body go out again, until the server answers", async () => {
  const { calls, write, form } = openForm();
  const sent = form.send({ amountMinor: 500 }, ROWS, write);
  calls[0]!.answer(new TypeError("Network request failed"));
  // An unclear end sets no failure; the held attempt carries the state instead.
  expect([await sent, form.attempt?.state, form.failure]).toEqual(["ambiguous", "ambiguous", null]);

  const retried = form.retry(write);
  calls[1]!.answer({ status: 503 });
  expect(await retried).toBe("ambiguous");

  const last = form.retry(write);
  calls[2]!.answer();
  expect([await last, form.attempt]).toEqual(["ok", null]);
  // Three calls leave one distinct "key 500" text. With a new key, the server could not tell a
  // retry from a second write.
  expect(new Set(calls.map(({ key, body }) => `${key} ${body.amountMinor}`)).size).toBe(1);
  expect(calls[0]!.key).toMatch(/^cash-move-.{8,}/);
  // Nothing is held after "ok", so retry answers "definite" and no fourth call goes out.
  expect(await form.retry(write)).toBe("definite");
  expect(calls).toHaveLength(3);
});

test("an answer that comes after half a minute changes nothing, not even a newer request", async () => {
  jest.useFakeTimers();
  const { calls, write, form } = openForm();
  const sent = form.send({ amountMinor: 500 }, ROWS, write);
  // At 29,999 ms the request is still pending; the next millisecond reaches the limit.
  await jest.advanceTimersByTimeAsync(FINANCE_WRITE_TIMEOUT_MS - 1);
  expect(form.attempt?.state).toBe("pending");
  await jest.advanceTimersByTimeAsync(1);
  expect(await sent).toBe("ambiguous");
  // The time-out has already settled the outcome, so this late success must not clear the held
  // attempt.
  calls[0]!.answer();
  await jest.advanceTimersByTimeAsync(0);
  expect(form.attempt?.state).toBe("ambiguous");

  // Empties the store; without it the next send would answer "ambiguous" and send nothing.
  form.startNew();
  const next = form.send({ amountMinor: 900 }, ROWS, write);
  expect(calls[1]!.key).not.toBe(calls[0]!.key);
  expect(form.attempt?.payload).toEqual({ amountMinor: 900 });
  calls[1]!.answer();
  expect(await next).toBe("ok");
});

test("a refusal frees the form and says why; after an unclear attempt it warns of a double record", async () => {
  const { calls, write, form, otherForm } = openForm();
  form.setValidation("Enter an amount.");
  const refusal = { status: 409, data: { error: "The session is closed." } };
  const sent = form.send({ amountMinor: 500 }, ROWS, write);
  // send clears the validation at once, before the server has answered.
  expect(form.validation).toBeNull();
  calls[0]!.answer(refusal);
  // The refusal empties the shared attempt, but its failure stays with the core that sent it, as
  // no form was registered through showIn.
  expect([await sent, form.attempt, otherForm.failure]).toEqual(["definite", null, null]);
  const sentence =
    "The server already holds a record for this request. Check the records before trying again — do not resend the same values as a new request. The session is closed.";
  expect(form.failure).toEqual({ kind: "duplicate", message: sentence });

  const again = form.send({ amountMinor: 500 }, ROWS, write);
  calls[1]!.answer({ status: 500 });
  expect([await again, form.failure]).toEqual(["ambiguous", null]);
  const retried = form.retry(write);
  calls[2]!.answer(refusal);
  // The 500 before may have been saved, so a refusal of the retry carries the warning as well; the
  // first refusal had none.
  expect([await retried, form.failure?.message]).toEqual(["definite", `${sentence} ${MAY_BE_SAVED}`]);
});

test("a write that fails before it goes out is held, not thrown", async () => {
  const { form } = openForm();
  // This throws at once instead of rejecting. write is called inside the try of outcomeOf, so both
  // ways end as a held attempt.
  const sent = form.send({ amountMinor: 500 }, ROWS, () => {
    throw new Error("Live staff API is unavailable in this build.");
  });
  expect([await sent, form.attempt?.state]).toEqual(["ambiguous", "ambiguous"]);
  // The attempt is still held in the shared store, so it is taken out by hand.
  setAttempt(form.identity, null);
});

// A time-out code, a redirect, a thrown text and undefined all leave open whether the write was
// saved, so they count as ambiguous.
test.each([
  { error: { status: "409", statusCode: 409 }, kind: "duplicate" },
  { error: { status: 429, code: "TOO_MANY_REQUESTS" }, kind: "invalid" },
  { error: { code: "TIMEOUT" }, kind: "ambiguous" },
  { error: { status: 302 }, kind: "ambiguous" },
  { error: "thrown text", kind: "ambiguous" },
  { error: undefined, kind: "ambiguous" },
])("$error counts as $kind", ({ error, kind }) => expect(classifyWriteError(error)).toBe(kind));

test("the server's own sentence is shown at any length, a general message only when short", () => {
  const long = "x".repeat(300);
  expect(serverDetailForWrite("invalid", { data: { error: long }, message: "short" })).toBe(long);
  expect(serverDetailForWrite("invalid", { data: { error: "" }, message: long })).toBeNull();
  // One character less than 300 passes as a general message, while 300 did not.
  expect(serverDetailForWrite("not-found", { message: long.slice(1) })).toBe(long.slice(1));
  // For a forbidden write, not even the server's own sentence is passed on.
  expect(serverDetailForWrite("forbidden", { data: { error: "No right." } })).toBeNull();
});
