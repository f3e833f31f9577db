/*
 * Describes check-in by a member who scans the code on a gym display. The scan ends either in a
 * visit at once or in a pending request. A pending request appears in its branch's list and is
 * then confirmed, which yields a visitId, or rejected.
 */
import * as v from "valibot";
import { clientRefSchema, instant, trimmedText, uuidText } from "@/contracts/fields/fields";
import { gymDisplayTokenSchema } from "./gym-display";

// A member's own check-in by the code on the gym's display. No procedure takes or gives these records yet.

export const memberCheckinInput = v.strictObject({ qrToken: gymDisplayTokenSchema, requestKey: clientRefSchema });

export const memberCheckinCheckedInOutput = v.object({ status: v.literal("checked_in"), visitId: uuidText });

export const memberCheckinPendingOutput = v.object({ status: v.literal("pending"), requestId: uuidText });

/**
 * A caller must read status first: "checked_in" brings a visitId, "pending" a requestId to follow
 * up.
 */
export const memberCheckinOutput = v.variant("status", [memberCheckinCheckedInOutput, memberCheckinPendingOutput]);

export const checkinRequestConfirmInput = v.strictObject({ requestId: uuidText, requestKey: clientRefSchema });

export const checkinRequestConfirmOutput = v.object({ requestId: uuidText, visitId: uuidText });

/**
 * The reason may be left out, but null is not accepted in its place.
 */
export const checkinRequestRejectInput = v.strictObject({
  requestId: uuidText,
  reason: v.optional(trimmedText(1, 500)),
  requestKey: clientRefSchema,
});

export const checkinRequestRejectOutput = v.object({ requestId: uuidText, status: v.literal("rejected") });

export const pendingCheckinListInput = v.strictObject({ branchId: uuidText });

export const pendingCheckinListOutput = v.object({
  requests: v.array(v.object({ id: uuidText, memberId: uuidText, memberName: v.string(), branchId: uuidText, requestedAt: instant })),
});
