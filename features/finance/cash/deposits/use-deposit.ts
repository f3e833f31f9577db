import type { CashDeposit } from "@/features/finance/cash/cash-records";
import { type CashContext, useCashWrite } from "@/features/finance/cash/use-cash-write";
import { useEntries } from "@/features/finance/cash/use-entries";
import type { FormHost } from "@/features/finance/kit/attempt/attempt-form";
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

const WRITES = ["verifying", "losing", "reclassifying", "correcting"] as const;
type WriteName = (typeof WRITES)[number];

type UseDeposit = { context: CashContext; deposit: CashDeposit; sessionId: string; host: FormHost };

/** The four writes about one removal of cash for the bank. While one is unclear, it alone is shown. */
export function useDeposit({ context, deposit, sessionId, host }: UseDeposit) {
  const { removalMovementId } = deposit;
  const { entries, change } = useEntries(NOTHING_YET);
  const target = { context, targetId: removalMovementId, host };
  const verifying = useCashWrite<DepositCredit>({ ...target, command: "cash-deposit-verify" }, (api, credit) =>
    api.depositVerify({ removalMovementId, ...credit }),
  );
  const losing = useCashWrite<DepositLoss>({ ...target, command: "cash-discrepancy" }, (api, loss) => api.depositDiscrepancy({ removalMovementId, ...loss }));
  const reclassifying = useCashWrite<Reclassification>({ ...target, command: "cash-reclassify" }, (api, asked) => api.depositDiscrepancyReclassify(asked));
  const correcting = useCashWrite<DepositCorrection>({ ...target, command: "cash-deposit-correct" }, (api, correction) => api.depositCorrect(correction));

  const writes = { verifying, losing, reclassifying, correcting };
  const startNew = () => {
    for (const { form } of Object.values(writes)) form.startNew();
  };
  const partOf = <Write extends { form: object }>(write: Write) => ({ ...write, form: { ...write.form, startNew } });
  return {
    entries,
    change,
    held: WRITES.find((name) => writes[name].form.attempt !== null),
    verifying: { ...partOf(verifying), send: () => void verifying.submit(checkCredit(entries, deposit)) },
    correcting: { ...partOf(correcting), send: () => void correcting.submit(checkCreditCorrection(entries, deposit)) },
    losing: { ...partOf(losing), send: () => void losing.submit(checkLoss(entries, deposit)) },
    reclassifying: { ...partOf(reclassifying), send: () => void reclassifying.submit(checkReclassification(entries, deposit, sessionId)) },
  };
}

/** One write of a deposit card, with what was entered for it. */
export type DepositFormProps<Write extends WriteName> = {
  deposit: CashDeposit;
  entries: DepositEntries;
  change: (part: Partial<DepositEntries>) => void;
  write: ReturnType<typeof useDeposit>[Write];
};
