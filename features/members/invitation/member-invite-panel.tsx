export type MemberInvitePanelProps = {
  businessId: string;
  member: { id: string; email: string | null; status: "active" | "archived" };
  online: boolean;
};

export function MemberInvitePanel(_props: MemberInvitePanelProps) {
  return null;
}
