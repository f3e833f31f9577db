/*
 * Checks the queue that guards each scope's database: uses run in call order on one open
 * connection, and wipes take their turn among them. The tests count openings to tell a reused
 * database from a new one, and compare generations to tell whether a wipe went through. Removal is
 * a mock, so the wipes here show the retries and refusals, not the deletion of files.
 */
import type { Scope } from "@/data/local/scopes/scope-store";
import { resetDatabases } from "@/platform/database/database-testing";
import { currentWipeGeneration, isScopeWipedError, WipeRefusedError, wipeEngineDb, withEngineDb } from "./engine-db";
import { openStaffDb, type StaffDb } from "./staff-db";

/**
 * Counts the calls of `opener`; two uses with a count of 1 shared one connection.
 */
let opened = 0;
let gyms = 0;
/** Generations last as long as the process, so each test takes a gym of its own. */
const newScope = (): Scope => ({ accountId: "staff", businessId: `gym ${++gyms}` });

/**
 * Returns a function, since `withEngineDb` opens only when the scope has no open database.
 */
const opener = (scope: Scope) => () => {
  opened += 1;
  return openStaffDb(scope.accountId, scope.businessId, { keyHex: "ab".repeat(32) });
};

/**
 * Without a generation the check is skipped, so such work also runs after a wipe.
 */
const use = <Result>(scope: Scope, work: (db: StaffDb) => Promise<Result>, generation?: number) => withEngineDb(scope, opener(scope), work, generation);

beforeEach(() => {
  resetDatabases();
  opened = 0;
});

test("uses of one scope run one after the other on one open database, also after a failure", async () => {
  const scope = newScope();
  const steps: string[] = [];
  const failing = use(scope, async () => {
    steps.push("first begins");
    // The pause gives the second use time to overtake, which it would do without the queue.
    await new Promise((resolve) => setTimeout(resolve, 5));
    steps.push("first ends");
    throw new Error("broken");
  });
  // Called before the first use is awaited, so both are in the queue together.
  const next = use(scope, async () => void steps.push("second"));
  await expect(failing).rejects.toThrow("broken");
  await next;
  expect(steps).toEqual(["first begins", "first ends", "second"]);
  // An ordinary failure leaves the connection open; only a damaged file closes it.
  expect(opened).toBe(1);
});

test("a database that has lost the storage below it is opened anew", async () => {
  const scope = newScope();
  // Marks the open database itself as lost. The next use asks `isLost` before its work, closes
  // this one and opens another, whose own `isLost` is not replaced.
  await use(scope, async (db) => Object.assign(db, { isLost: () => true }));
  await use(scope, async (db) => expect(await db.queryFirst("SELECT 1 AS one")).toEqual({ one: 1 }));
  expect(opened).toBe(2);
});

// The failed opening stores no database, and the queue swallows the error for those behind it, so
// the next use opens for itself.
test("a failed opening fails its own call alone", async () => {
  const scope = newScope();
  const failing = withEngineDb(
    scope,
    () => Promise.reject(new Error("locked")),
    async () => "never",
  );
  const next = use(scope, async () => "done");
  await expect(failing).rejects.toThrow("locked");
  expect(await next).toBe("done");
});

// The generation is read before the wipe and compared when the turn comes, not when the call is
// made.
test("work that waited behind a wipe is refused; what begins after it opens anew", async () => {
  const scope = newScope();
  const other: Scope = { ...scope, businessId: `${scope.businessId} annex` };
  const generation = currentWipeGeneration(scope);
  await use(scope, async () => undefined, generation);
  // Not awaited, so that the next use queues up behind a wipe that is still to run.
  const wipe = wipeEngineDb(scope, async () => undefined);
  const work = jest.fn();
  const late = await use(scope, work, generation).catch((error: unknown) => error);
  await wipe;
  expect(isScopeWipedError(late)).toBe(true);
  expect(work).not.toHaveBeenCalled();
  await use(scope, async () => undefined, currentWipeGeneration(scope));
  // One opening before the wipe and one after it: the refused work threw before it could open
  // anything.
  expect(opened).toBe(2);
  expect(currentWipeGeneration(scope)).toBe(generation + 1);
  // Another business of the same account has its own entry, so the wipe leaves its generation at
  // 0.
  expect(currentWipeGeneration(other)).toBe(0);
});

// A wipe closes the database before its precheck, so even a refused one costs the connection. The
// row must still be there after the next opening.
test("a refused wipe leaves generation and data, and the database opens again", async () => {
  const scope = newScope();
  await use(scope, (db) => db.exec("INSERT INTO plans VALUES ('plans', '[]')"));
  const remove = jest.fn();
  const precheck = () => Promise.reject(new WipeRefusedError("unsent saves"));
  await expect(wipeEngineDb(scope, remove, { precheck })).rejects.toThrow("unsent saves");
  expect(remove).not.toHaveBeenCalled();
  // Passing 0 proves that the generation was not raised: after a completed wipe this use would be
  // refused.
  expect(await use(scope, (db) => db.queryFirst("SELECT id FROM plans"), 0)).toEqual({ id: "plans" });
});

// Each call of `remove` takes the next failure, and succeeds once none is left. With two "open"
// failures the third call succeeds; with three, the third failure reaches the limit and is thrown.
test.each<{ case: string; failures: (string | Error)[]; calls: number; fails: string | null }>([
  { case: "a missing file is a success", failures: ["ENOENT"], calls: 1, fails: null },
  { case: "an unlisted database is a success", failures: ["Database 'tovrek-staff-1.db' not found"], calls: 1, fails: null },
  { case: "a file that is open twice is removed at the third try", failures: ["SQLITE_BUSY", "it is open"], calls: 3, fails: null },
  { case: "a file that stays open fails it", failures: ["SQLITE_BUSY", "SQLITE_BUSY", "currently open"], calls: 3, fails: "currently open" },
  { case: "a refusal is final", failures: [new WipeRefusedError("the gym is open")], calls: 1, fails: "the gym is open" },
  { case: "any other failure fails it at once", failures: ["disk I/O error"], calls: 1, fails: "disk I/O error" },
])("removing: $case", async ({ failures, calls, fails }) => {
  const scope = newScope();
  const remove = jest.fn(async () => {
    const failure = failures.shift();
    if (failure) throw failure instanceof Error ? failure : new Error(failure);
  });
  // Turns the outcome into a value, null for success and the message for a failure, so one check
  // covers both.
  const outcome = await wipeEngineDb(scope, remove).then(
    () => null,
    (error: Error) => error.message,
  );
  expect(outcome).toBe(fails);
  expect(remove).toHaveBeenCalledTimes(calls);
  // The generation goes up before the removal is tried, so it is 1 even where the removal fails:
  // part of the data may be gone by then, and older work must not go on.
  expect(currentWipeGeneration(scope)).toBe(1);
});
