/*
 * Joins the four writes about one cash removal over a single set of typed entries. Each `send`
 * runs the entries through its own check, together with the deposit as it was when typing began,
 * and submits what the check returns. The forms share `startNew` and `noteEntry`, so news from one
 * reaches all four, and `held` names the write whose attempt is still open.
 */
import type { CashDeposit } from "@/features/finance/cash/cash-records";
import { type CashContext, useCashWrite } from "@/features/finance/cash/use-cash-write";
import type { FormHost } from "@/features/finance/kit/attempt/attempt-form";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { useEntriesOn } from "@/features/finance/kit/fields/use-entries";
import {
  checkCredit,
  checkCreditCorrection,
  checkLoss,
  checkReclassification,
  type DepositCorrection,
  type DepositCredit,
  type DepositEntries,
  type DepositLoss,
  type Reclassification,
} from "./deposit-rules";

const NOTHING_YET: DepositEntries = {
  verifiedAmount: "",
  creditedAt: "",
  accountReference: "",
  bankReference: "",
  evidenceKind: "citation",
  citation: "",
  correctionReason: "",
  discrepancyAmount: "",
  discrepancyReason: "",
  discrepancyId: "",
  reclassifyAs: "verified_deposit",
  reclassificationReason: "",
};

/**
 * The names have to be keys of `writes` in the hook. Their order matters to `held`, which reports
 * the first one with an attempt.
 */
const WRITES = ["verifying", "losing", "reclassifying", "correcting"] as const;
type WriteName = (typeof WRITES)[number];

type UseDeposit = { context: CashContext; deposit: CashDeposit; sessionId: string; host: FormHost };

/** The four writes about one removal of cash for the bank. While one is unclear, it alone is shown. */
export function useDeposit({ context, deposit, sessionId, host }: UseDeposit) {
  const { removalMovementId } = deposit;
  const target = { context, targetId: removalMovementId, host };
  const verifying = useCashWrite<DepositCredit>({ ...target, command: "cash-deposit-verify" }, (api, credit) =>
    api.depositVerify({ removalMovementId, ...credit }),
  );
  const losing = useCashWrite<DepositLoss>({ ...target, command: "cash-discrepancy" }, (api, loss) => api.depositDiscrepancy({ removalMovementId, ...loss }));
  // This write and the correction pass the checked payload on as it is, while the two above add
  // `removalMovementId`. Whatever id these two calls need must therefore come out of their check.
  const reclassifying = useCashWrite<Reclassification>({ ...target, command: "cash-reclassify" }, (api, asked) => api.depositDiscrepancyReclassify(asked));
  const correcting = useCashWrite<DepositCorrection>({ ...target, command: "cash-deposit-correct" }, (api, correction) => api.depositCorrect(correction));

  const writes = { verifying, losing, reclassifying, correcting };
  // The reason for a correction is that of one bank credit, and never retires the next.
  const beginsAnew = Object.values(writes).some(({ form }) => form.beginsAnew);
  const { facts: begun, entries, change } = useEntriesOn(NOTHING_YET, { newest: deposit, beginsAnew });
  // The four writes read the same entries, so a new start or a keystroke in one form concerns the
  // others as well. The call is made on the original forms in `writes`, not on the ones returned
  // below, which would call back into this.
  const tellAll = (news: "startNew" | "noteEntry") => () => {
    for (const { form } of Object.values(writes)) form[news]();
  };
  const shared = { startNew: tellAll("startNew"), noteEntry: tellAll("noteEntry") };
  // Asks the server again instead of using the deposit at hand. Gives undefined when the session
  // lists no such removal any more.
  const read = async () => {
    const { deposits } = await requireBusinessApi(context.businessId).cashSessions.detail({ sessionId });
    return deposits.find((one) => one.removalMovementId === removalMovementId)?.outstandingAmountMinor;
  };
  // The same outstanding amount seen three times: when typing began, in the newest deposit, and on
  // demand from the server. It goes along only with verifying and losing.
  const remainder = { id: removalMovementId, begun: begun.outstandingAmountMinor, newest: deposit.outstandingAmountMinor, read };
  // `shared` is spread last so that it replaces the write's own `startNew` and `noteEntry`; the
  // rest of the form, such as its attempt, stays separate for each write.
  const partOf = <Write extends { form: object }>(write: Write) => ({ ...write, form: { ...write.form, ...shared } });
  return {
    /** As it was when something was typed for it. */
    begun,
    entries,
    change,
    held: WRITES.find((name) => writes[name].form.attempt !== null),
    verifying: { ...partOf(verifying), send: () => verifying.submit(checkCredit(entries, begun), remainder) },
    correcting: { ...partOf(correcting), send: () => correcting.submit(checkCreditCorrection(entries, begun)) },
    losing: { ...partOf(losing), send: () => losing.submit(checkLoss(entries, begun), remainder) },
    reclassifying: { ...partOf(reclassifying), send: () => reclassifying.submit(checkReclassification(entries, begun, sessionId)) },
  };
}

/** One write of a deposit card, with what was entered for it. */
export type DepositFormProps<Write extends WriteName> = {
  deposit: CashDeposit;
  /** Its name. */
  branch: string;
  entries: DepositEntries;
  change: (part: Partial<DepositEntries>) => void;
  /**
   * Taken from what the hook returns, so a form gets its `send` and the shared form calls along
   * with the write.
   */
  write: ReturnType<typeof useDeposit>[Write];
};
