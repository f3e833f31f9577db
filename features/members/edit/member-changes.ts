import type { ApiClient } from "@/api/staff-api";
import { typedName } from "@/contracts/fields/typed-texts";
import type { LocalMember } from "@/data/local/readers";

export type MemberDraft = { displayName: string; phone: string; email: string; homeBranchId: string | null };

export type EditedMember = Pick<LocalMember, "id" | "displayName" | "phone" | "email" | "homeBranchId">;

/** All that the server takes of a change, but for the home branch, which has a call of its own. */
type Contact = Omit<Parameters<ApiClient["members"]["update"]>[0], "memberId">;

type MemberChanges = {
  /** Only what differs; null clears. */
  contact: Contact | null;
  homeBranchId: string | null;
};

export function draftOf({ displayName, phone, email, homeBranchId }: EditedMember): MemberDraft {
  return { displayName, phone: phone ?? "", email: email ?? "", homeBranchId };
}

/** Null where nothing is to be sent. */
export function memberChanges(member: EditedMember, draft: MemberDraft, mayMove: boolean): MemberChanges {
  const saved = draftOf(member);
  const typed: Record<keyof Contact, string> = { displayName: typedName(draft.displayName), phone: draft.phone.trim(), email: draft.email.trim() };
  const changed = (Object.keys(typed) as (keyof Contact)[]).filter((field) => typed[field] !== saved[field]);
  return {
    // A blank name is the server's to refuse; any other field is cleared by null.
    contact: changed.length > 0 ? Object.fromEntries(changed.map((field) => [field, field === "displayName" ? typed[field] : typed[field] || null])) : null,
    homeBranchId: mayMove && draft.homeBranchId !== saved.homeBranchId ? draft.homeBranchId : null,
  };
}
