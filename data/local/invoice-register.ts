import { gymApi } from "@/api/gym-api";
import { noteChange, subscribeSaves } from "@/api/saves";
import { subscribeStaffSessionEpoch } from "@/api/session-epoch";
import type { ApiClient } from "@/api/staff-api";
import { addNewsListener } from "./sync/sync-state";

export type InvoiceRegister = Awaited<ReturnType<ApiClient["membershipInvoices"]["list"]>> & {
  /** By the monotonic clock. All that was issued before is in it. */
  askedAt: number;
};

const HELD_MS = 60_000;

/** `isShown`: somebody got the answer of an earlier read, and shows it. */
let held: { businessId: string; answer: Promise<InvoiceRegister>; isShown: boolean } | null = null;
let ends: (() => void)[] = [];

/**
 * All invoices of a gym, for whoever only shows some of them or their sum. The service has no smaller answer, and that of a large gym
 * takes megabytes: it is shared for a minute, unless something changes meanwhile. What moves money asks the service itself.
 */
export function readInvoiceRegister(businessId: string): Promise<InvoiceRegister> {
  if (held?.businessId !== businessId) return askForInvoiceRegister(businessId);
  held.isShown = true;
  return held.answer;
}

export function forgetInvoiceRegister(): undefined {
  held = null;
  for (const end of ends.splice(0)) end();
}

/** Whoever comes back to a screen is answered before the pull that looks for news. */
function forgetOutdated(): void {
  const isShown = held?.isShown;
  forgetInvoiceRegister();
  if (isShown) noteChange();
}

/** A new one, in which whoever reads it meanwhile shares. */
export function askForInvoiceRegister(businessId: string): Promise<InvoiceRegister> {
  forgetInvoiceRegister();
  const askedAt = performance.now();
  const answer = gymApi(businessId)
    .membershipInvoices.list()
    .then((register) => ({ ...register, askedAt }));
  const timer = setTimeout(forgetInvoiceRegister, HELD_MS);
  held = { businessId, answer, isShown: false };
  ends = [() => clearTimeout(timer), subscribeSaves(forgetInvoiceRegister), addNewsListener(forgetOutdated), subscribeStaffSessionEpoch(forgetInvoiceRegister)];
  answer.catch(() => {
    if (held?.answer === answer) forgetInvoiceRegister();
  });
  return answer;
}
