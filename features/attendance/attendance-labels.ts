import type { InferOutput } from "valibot";
import type { attendanceEntitlementOutput } from "@/contracts/attendance/access-grants";

/** In the order in which the arrivals log offers its filters. */
export const arrivalFilterLabels = { all: "All arrivals", inside: "Still inside", uncovered: "No membership" } as const;

export type ArrivalFilter = keyof typeof arrivalFilterLabels;

export const admissionLabels: Record<string, string> = {
  covered: "Covered by a current period",
  no_current_period: "No current period",
  not_evaluated: "Not evaluated",
};

export const passActionLabels: Record<string, string> = { issue: "Issued", revoke: "Revoked", replace: "Replaced" };

/** The server may add a basis that has no words yet; it shows as it is. */
export function admissionText(basis: string): string {
  return admissionLabels[basis] ?? basis;
}

export function isCoveredBasis(basis: string): boolean {
  return admissionText(basis).startsWith("Covered");
}

/** What "grace" is about: money to ask for, or money that was paid at the desk and that nobody has confirmed yet. */
export function graceText(paymentStatus: InferOutput<typeof attendanceEntitlementOutput>["paymentStatus"]): string {
  return paymentStatus === "unknown" ? "Payment not confirmed" : "Payment due";
}
