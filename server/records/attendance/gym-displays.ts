import { recordKind } from "@/server/store/record-kind";
import type { Records } from "@/server/store/records";

export type DisplayCloseReason = "closed_by_staff" | "opener_signed_out" | "authority_lost" | "branch_deactivated" | "workspace_blocked";

/** A phone at reception whose rotating code members scan. */
export type GymDisplay = {
  id: string;
  branchId: string;
  openedByAssignmentId: string;
  openedAt: string;
  closedAt: string | null;
  closeReason: DisplayCloseReason | null;
  /** The codes that are valid now or were last, the newest first; a closed display has none. */
  challenges: readonly { tokenHash: string; issuedAt: string; expiresAt: string }[];
};

export const gymDisplays = recordKind<GymDisplay>("gymDisplays", { indexes: ["branchId"] });

type Closing = { closeReason: DisplayCloseReason; closedAt: string };

/** Closes a display and revokes its codes. */
export function closeDisplay(records: Records, display: GymDisplay, closing: Closing): GymDisplay {
  return records.put(gymDisplays, { ...display, ...closing, challenges: [] });
}

export function closeDisplays(records: Records, branchId: string, closing: Closing): void {
  for (const display of records.where(gymDisplays, { branchId, closedAt: null })) closeDisplay(records, display, closing);
}
