import { typedName } from "@/contracts/fields/typed-texts";
import type { LocalMember } from "@/data/local/readers";

export type MemberDraft = { displayName: string; phone: string; email: string; homeBranchId: string | null };

export type EditedMember = Pick<LocalMember, "id" | "displayName" | "phone" | "email" | "homeBranchId">;

type MemberChanges = {
  /** Only what differs; null clears. */
  contact: { displayName?: string; phone?: string | null; email?: string | null } | null;
  homeBranchId: string | null;
};

export function draftOf({ displayName, phone, email, homeBranchId }: EditedMember): MemberDraft {
  return { displayName, phone: phone ?? "", email: email ?? "", homeBranchId };
}

/** Null where nothing is to be sent. */
export function memberChanges(member: EditedMember, draft: MemberDraft, mayMove: boolean): MemberChanges {
  const saved = draftOf(member);
  const typed = { displayName: typedName(draft.displayName), phone: draft.phone.trim(), email: draft.email.trim() };
  const contact = {
    ...(typed.displayName !== saved.displayName && { displayName: typed.displayName }),
    ...(typed.phone !== saved.phone && { phone: typed.phone || null }),
    ...(typed.email !== saved.email && { email: typed.email || null }),
  };
  return {
    contact: Object.keys(contact).length > 0 ? contact : null,
    homeBranchId: mayMove && draft.homeBranchId !== saved.homeBranchId ? draft.homeBranchId : null,
  };
}
