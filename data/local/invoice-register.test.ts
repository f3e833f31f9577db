/*
 * Counts how often the mocked service is asked, to show how long one invoice list is reused and
 * what ends its reuse. Time is fake, so the minute passes at once. The held answer is module state
 * that outlives a test, so the tests read under business ids of their own instead of clearing it.
 */
import { noteOutdated, noteSave, subscribeSaves } from "@/api/saves";
import { endStaffSession } from "@/api/session-epoch";
import { readInvoiceRegister } from "./invoice-register";
import { tellNews } from "./sync/sync-state";

const mockList = jest.fn();
jest.mock("@/api/gym-api", () => ({ gymApi: () => ({ membershipInvoices: { list: () => mockList() } }) }));

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

// The timer ends the hold at 60,000 ms, so a read at 59,999 still shares the answer and one at
// 60,000 does not.
test.each([
  { rule: "for a minute all share one answer", meanwhile: () => jest.advanceTimersByTime(59_999), asked: 1 },
  { rule: "after it the service is asked again", meanwhile: () => jest.advanceTimersByTime(60_000), asked: 2 },
  { rule: "nor does it outlive a save", meanwhile: () => noteSave(async () => undefined), asked: 2 },
  { rule: "nor a sync, which copies no invoices", meanwhile: () => noteOutdated(0), asked: 2 },
  { rule: "nor news of a colleague's", meanwhile: tellNews, asked: 2 },
  { rule: "nor the session", meanwhile: endStaffSession, asked: 2 },
])("$rule", async ({ rule, meanwhile, asked }) => {
  mockList.mockReset().mockResolvedValue({ invoices: [] });
  // The rule's text serves as business id: it never matches what the row before left held, so this
  // first read has to ask.
  await readInvoiceRegister(rule);
  await meanwhile();
  await readInvoiceRegister(rule);
  expect(mockList).toHaveBeenCalledTimes(asked);
});

test("whoever shows an earlier answer hears of news that a pull brings since, once", async () => {
  mockList.mockReset().mockResolvedValue({ invoices: [] });
  const readAgain = jest.fn();
  const end = subscribeSaves(readAgain);
  await readInvoiceRegister("shown");
  tellNews();
  // The answer was read once and never handed out again, so it is dropped without a word.
  expect(readAgain).not.toHaveBeenCalled();
  // The first read asks anew; the second gets the held answer and thereby marks it as shown.
  for (const _ of ["first", "on the way back"]) await readInvoiceRegister("shown");
  for (const _ of ["a page", "the next page"]) tellNews();
  // The first news drops the shown answer and tells of it; the second finds nothing held.
  expect(readAgain).toHaveBeenCalledTimes(1);
  end();
});

test("a failure is nobody else's, and another gym has its own answer", async () => {
  mockList.mockReset().mockRejectedValueOnce(new Error("no answer"));
  // Answers are used up in order, so "gym" gets its own name only if the rejected answer was
  // dropped and asked for again.
  for (const name of ["gym", "other"]) mockList.mockResolvedValueOnce({ name });
  await expect(readInvoiceRegister("gym")).rejects.toThrow("no answer");
  expect([await readInvoiceRegister("gym"), await readInvoiceRegister("other")]).toMatchObject([{ name: "gym" }, { name: "other" }]);
});
