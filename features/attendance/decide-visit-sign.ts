import type { InferOutput } from "valibot";
import type { attendanceEntitlementOutput } from "@/contracts/attendance/access-grants";
import type { visitOutput } from "@/contracts/attendance/attendance-visits";
import type { KeptState } from "@/data/outbox/outbox-item";
import type { IconName } from "@/ui/theme/icon";
import type { StatusTone } from "@/ui/theme/theme";
import { admissionText, graceText, isCoveredBasis } from "./attendance-labels";

export type VisitSign = { icon: IconName; tone: StatusTone; words: string };

/** Of a visit that was kept on this phone: how it is covered is not known here. */
export const KEPT_SIGNS: Record<KeptState, VisitSign> = {
  waiting: { icon: "phone-portrait", tone: "pending", words: "Waits to be sent" },
  sent: { icon: "cloud-done", tone: "neutral", words: "Sent" },
  refused: { icon: "warning", tone: "danger", words: "Refused" },
  gone: { icon: "help-circle", tone: "neutral", words: "No longer on this phone" },
};

export type Entitlement = Pick<InferOutput<typeof attendanceEntitlementOutput>, "state" | "allowed" | "paymentStatus">;

type SignedVisit = Pick<InferOutput<typeof visitOutput>, "admissionBasis" | "branchWarning">;

const LOOKS = {
  covered: { icon: "checkmark-circle", tone: "success" },
  owing: { icon: "wallet", tone: "warning" },
  elsewhere: { icon: "location", tone: "warning" },
  uncovered: { icon: "warning", tone: "danger" },
  unknown: { icon: "help-circle", tone: "neutral" },
} as const satisfies Record<string, Omit<VisitSign, "words">>;

/** A state without words says nothing of the member. */
const FOOTINGS: Partial<Record<Entitlement["state"], string>> = {
  paid: "Paid membership",
  trial: "Free trial",
  provisional: "Provisional access approved",
  expired: "Access expired",
};

/**
 * How a recorded visit is covered, for whoever has no time to read. The entitlement knows more than the visit's basis, which
 * counts a member who owes as covered; outside the plan's branches it sees no membership at all. While it is awaited nothing looks settled.
 */
export function decideVisitSign({ admissionBasis, branchWarning }: SignedVisit, entitlement?: Entitlement | "awaited" | null): VisitSign {
  if (branchWarning) return { ...LOOKS.elsewhere, words: "Outside plan coverage" };
  if (entitlement === "awaited") return { ...LOOKS.unknown, words: admissionText(admissionBasis) };
  const footing = entitlement && (entitlement.state === "grace" ? graceText(entitlement.paymentStatus) : FOOTINGS[entitlement.state]);
  if (footing) return { ...LOOKS[entitlement.allowed ? (entitlement.state === "grace" ? "owing" : "covered") : "uncovered"], words: footing };
  const look = isCoveredBasis(admissionBasis) ? "covered" : admissionBasis === "no_current_period" ? "uncovered" : "unknown";
  return { ...LOOKS[look], words: admissionText(admissionBasis) };
}
