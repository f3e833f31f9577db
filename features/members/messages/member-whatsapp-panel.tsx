export type MemberWhatsappPanelProps = { businessId: string; memberId: string; online: boolean };

export function MemberWhatsappPanel(_props: MemberWhatsappPanelProps) {
  return null;
}
