import { gymApi } from "@/api/gym-api";
import { safeZone } from "@/data/local/business-date";
import { readLocalTimeZone, withScopeReader } from "@/data/local/readers";
import type { Scope } from "@/data/local/scopes/scope-store";
import { gymTimeZone, setGymTimeZone } from "@/ui/text/gym-time-zone";

/** A phone without a copy asks the server, and a slow network must not keep the desk closed. */
const LONGEST_WAIT_MS = 1_000;

let held = { businessId: "", found: Promise.resolve() };

/** For the moment before a gym's screens are drawn: none of them may show the phone's own day first. While the gym stays in front nobody waits again. */
export function holdGymTimeZone(accountId: string, businessId: string): Promise<void> {
  if (held.businessId !== businessId) {
    setGymTimeZone(undefined);
    const tooLong = new Promise<void>((resolve) => setTimeout(resolve, LONGEST_WAIT_MS));
    held = { businessId, found: Promise.race([findTimeZone(accountId, businessId), tooLong]) };
  } else if (!gymTimeZone()) {
    void findTimeZone(accountId, businessId);
  }
  return held.found;
}

/** For answers that name the zone too: the gym's profile may come later than they do, or not at all. */
export function learnGymTimeZone(businessId: string, timeZone: string): void {
  if (held.businessId === businessId) setGymTimeZone(safeZone(timeZone));
}

/** For the end of a pull, when this phone's copy is as new as any answer: a colleague may have chosen another zone. */
export async function learnSyncedTimeZone({ accountId, businessId }: Scope): Promise<void> {
  const timeZone = await withScopeReader(accountId, businessId, readLocalTimeZone);
  if (timeZone) learnGymTimeZone(businessId, timeZone);
}

async function findTimeZone(accountId: string, businessId: string): Promise<void> {
  const timeZone = (await withScopeReader(accountId, businessId, readLocalTimeZone)) ?? (await askTimeZone(businessId));
  // Whatever has named it meanwhile is newer than this phone's copy.
  if (timeZone && !gymTimeZone()) learnGymTimeZone(businessId, timeZone);
}

async function askTimeZone(businessId: string): Promise<string | undefined> {
  try {
    return (await gymApi(businessId).businessProfile.get()).timezone;
  } catch {
    return undefined;
  }
}
