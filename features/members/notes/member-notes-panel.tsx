/*
 * Takes the props of a notes section and renders nothing: no notes are read and onChanged is not
 * called.
 */
import type { StaffRole } from "@/features/frame/role-tables";

export type MemberNotesSectionProps = {
  businessId: string;
  memberId: string;
  role: StaffRole | null;
  branches: readonly { id: string; name: string }[];
  online: boolean;
  /** After every saved change. */
  onChanged: () => void;
};

export function MemberNotesSection(_props: MemberNotesSectionProps) {
  return null;
}
