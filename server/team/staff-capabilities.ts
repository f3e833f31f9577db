/*
 * Offers the shared grant functions as the staffCapabilities calls, open to the owner alone.
 * STAFF_POWERS ties them to the staff grants and to the rule on which role may hold what.
 */
import { type StaffCapability, staffRoleMayHoldCapability } from "@/contracts/team/staff-tiers";
import { isOwner } from "@/server/calls/call";
import { family } from "@/server/calls/family";
import { staffGrants } from "@/server/records/team/staff";
import { giveGrant, type Powers, revokeGrant } from "./owner-grants";

const STAFF_POWERS: Powers<StaffCapability> = { kind: staffGrants, name: "staff capability", mayHold: staffRoleMayHoldCapability };

export const staffCapabilitiesFamily = family("staffCapabilities", {
  grant: { allow: isOwner, run: (call, wanted) => ({ grant: giveGrant(call, STAFF_POWERS, wanted) }) },
  revoke: { allow: isOwner, run: (call, named) => ({ grant: revokeGrant(call, STAFF_POWERS, named) }) },
});
