import { localOptimisticId } from "@/data/outbox/local-rows";
import type { OutboxItem } from "@/data/outbox/outbox-item";
import { type Books, countEffects, readBooks } from "./books";
import type { Clerk, Entry } from "./clerk";
import { Desk } from "./desk";
import type { GymServer } from "./gym-server";

type Ended = {
  server: GymServer;
  clerks: Clerk[];
  /** The request keys of saves that came from no phone. */
  others?: ReadonlySet<string>;
  before: Books;
};

/** Whatever staff were told must be so in the books, once, and nothing else may stand there. */
export async function compareBooks({ server, clerks, others = new Set(), before }: Ended): Promise<string[]> {
  const books = await readBooks(server);
  const problems: string[] = [];
  for (const clerk of clerks) problems.push(...(await compareEntries(clerk, books)));

  const entries = clerks.flatMap((clerk) => clerk.entries);
  const known = new Set([...before.visits.map(({ requestKey }) => requestKey), ...others, ...entries.map(({ key }) => key)]);
  for (const { requestKey, arrivedAt, checkedOutAt } of books.visits) {
    if (!known.has(requestKey)) problems.push(`nobody entered visit ${requestKey}`);
    if (checkedOutAt !== null && checkedOutAt < arrivedAt) problems.push(`visit ${requestKey} ended before it began`);
  }
  const entered = entries.reduce((sum, { key, save }) => sum + (save.kind === "cashReport" && countEffects(books, key, save) > 0 ? save.amountMinor : 0), 0);
  const booked = moneyIn(books) - moneyIn(before);
  if (booked !== entered) problems.push(`the books hold ${booked} of new money, but ${entered} was entered`);
  return problems;
}

async function compareEntries(clerk: Clerk, books: Books): Promise<string[]> {
  clerk.noteLosses();
  const waiting = await clerk.desk.readOutbox();
  const refused = new Map(waiting.map(({ id, lastError }) => [id, lastError]));
  const problems = waiting.flatMap((item) => problemOfWaiting(item, clerk.entries) ?? []);

  let missing = 0;
  for (const entry of clerk.entries) {
    const { key, save, told, isDiscarded, mayBeLost } = entry;
    const effects = countEffects(books, key, save);
    const isOnPhone = refused.has(key) || isDiscarded;
    if (effects > 1) problems.push(`${key} stands in the books ${effects} times`);
    if (effects === 0 && told === "kept" && !isOnPhone) {
      if (mayBeLost) missing += 1;
      else problems.push(`${key} was kept on the phone, and is gone without a word`);
    }
    if (effects === 0 && told === "recorded") problems.push(`staff were told that ${key} was recorded, but it is missing`);
    if (effects > 0 && wasDenied(entry)) problems.push(`staff were told that ${key} was refused, but it stands in the books`);
    const reason = refused.get(key);
    if (effects > 0 && save.kind !== "checkOut" && reason !== undefined && !(await mayHaveLanded(clerk.desk, { key, reason }))) {
      problems.push(`${key} counts as refused (${reason}), but it stands in the books`);
    }
  }
  if (missing > clerk.announcedLoss) problems.push(`${clerk.email} misses ${missing} kept saves; the loss of ${clerk.announcedLoss} was announced`);
  if (clerk.mostTurnedAway > MOST_TURNED_AWAY) problems.push(`${clerk.email} went on after a 429: ${clerk.mostTurnedAway} requests met one in a row`);
  return problems;
}

/** What such a day can bring; any other reason is the phone's own mistake. */
const FAIR_REASONS = new RegExp(
  [
    "role changed|no access to this gym|not have the right",
    "invalid branch|branch is deactivated|archived|not active at arrival",
    "clock was ahead|more than 7 days ago|outside the 7-day window",
    "from another day|already checked out|invalidated visit|needs attention|member was discarded",
  ].join("|"),
);

/** Only what was refused with good reason may still wait; a check-out also because staff discarded its check-in. */
function problemOfWaiting({ id, state, lastError, payload }: OutboxItem, entries: readonly Entry[]): string | null {
  if (state !== "needsAttention") return `${id} is stuck: ${state}`;
  const isFair = FAIR_REASONS.test(lastError) || entries.some(({ key, isDiscarded }) => isDiscarded && payload.visitId === localOptimisticId(key));
  return isFair ? null : `${id} should not have been refused: ${lastError}`;
}

/** A sync cycle holds two replays and a few pulls of three attempts each. */
const MOST_TURNED_AWAY = 12;

/** A visit may have been checked out by somebody else. */
function wasDenied({ save, told, wasUnclear }: Entry): boolean {
  return told === "refused" && !wasUnclear && save.kind !== "checkOut";
}

/**
 * Whether a save that landed unseen may still be refused for this reason: it has grown too old to be sent once more, or a retry
 * finds the record by its key. That is so when access had ended meanwhile, and when the replay of a phone whose clock is ahead
 * overtook the live request, which the server dates itself.
 */
async function mayHaveLanded(desk: Desk, { key, reason }: { key: string; reason: string }): Promise<boolean> {
  if (/more than 7 days ago/.test(reason)) return true;
  return /no access to this gym|clock was ahead/.test(reason) && (await isSettledByRetry(desk, key));
}

async function isSettledByRetry({ app, scope }: Desk, key: string): Promise<boolean> {
  await app.retryOutboxEntry(scope, key);
  return !(await app.readOutboxForScope(scope)).some(({ id }) => id === key);
}

/** A save that waits must be seen on its phone, and a visit on its member's record too, or the desk enters it again. */
export async function findUnseen({ desk, email }: Clerk): Promise<string[]> {
  const copy = await desk.app.readCopy(desk.scope);
  const seen = new Set(Object.values(copy ?? {}).flatMap((rows) => (rows as { id: string }[]).map(({ id }) => id)));
  const waiting = (await desk.readOutbox()).filter(({ kind }) => kind !== "checkOut");
  const problems = waiting.filter(({ id }) => !seen.has(localOptimisticId(id))).map(({ id }) => `${email} does not see ${id}, which waits there`);
  for (const { id, payload } of waiting.filter(({ kind }) => kind === "checkIn" || kind === "missedVisit")) {
    for (const visits of await desk.app.readRecordVisits(desk.scope, String(payload.memberId))) {
      const shown = visits.filter((visit) => visit.requestKey === id || visit.id === localOptimisticId(id));
      if (shown.length !== 1) problems.push(`the member's record on the phone of ${email} shows ${id}, which waits there, ${shown.length} times`);
    }
  }
  return problems;
}

/** With nothing left to decide, a phone must hold what a new one gets. */
export async function compareCopy(server: GymServer, clerk: Clerk): Promise<string[]> {
  const { desk, email } = clerk;
  for (const item of await desk.readOutbox()) await clerk.discard(item);
  await desk.syncCycle();
  const fresh = await Desk.open(server, email);
  const [held, sent] = await Promise.all([desk, fresh].map(({ app, scope }) => app.readCopy(scope)));
  await fresh.phone.discard();
  if (!held || !sent) return [`${email} has no copy of the gym`];

  // The permissions of an earlier assignment stay, and no longer count.
  const current = JSON.stringify(sent.my_permissions);
  held.my_permissions = held.my_permissions!.filter((permissions) => current.includes(JSON.stringify(permissions)));
  return Object.keys(sent)
    .filter((table) => JSON.stringify(held[table]) !== JSON.stringify(sent[table]))
    .map((table) => {
      const difference = sent[table]!.find((row, index) => JSON.stringify(row) !== JSON.stringify(held[table]![index]));
      return `${email} holds other ${table} than the server sends, such as ${JSON.stringify(difference)}`;
    });
}

/** In cash, as the desk reports it. */
function moneyIn({ reports }: Books): number {
  return reports.reduce((sum, { amountMinor, method }) => (method === "cash" ? sum + amountMinor : sum), 0);
}
