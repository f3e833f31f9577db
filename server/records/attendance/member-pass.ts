import { createHash, randomBytes } from "node:crypto";
import type { InferOutput } from "valibot";
import type { memberPassEventOutput } from "@/contracts/attendance/member-passes";
import { recordKind } from "@/server/store/record-kind";

/** A pass as it stands now. It carries the id of the event that brought it into being. */
type MemberPass = {
  id: string;
  memberId: string;
  /** The token itself is told once and never stored. */
  tokenHash: string;
  status: "active" | "revoked" | "replaced";
};

export type MemberPassEvent = Omit<InferOutput<typeof memberPassEventOutput>, "status">;

export const memberPasses = recordKind<MemberPass>("memberPasses", { indexes: ["memberId", "tokenHash"] });
export const memberPassEvents = recordKind<MemberPassEvent>("memberPassEvents", { indexes: ["memberId"] });

export function newToken(prefix: "tvkp1_" | "tvkg1_"): string {
  return `${prefix}${randomBytes(32).toString("base64url")}`;
}

export function tokenHash(token: string): string {
  return createHash("sha256").update(token).digest("base64url");
}
