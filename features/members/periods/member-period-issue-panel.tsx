import type { StaffRole } from "@/features/frame/role-tables";

export type MemberPeriodIssuePanelProps = {
  businessId: string;
  memberId: string;
  memberStatus: "active" | "archived";
  role: StaffRole | null;
  onRecorded: () => void;
};

export function MemberPeriodIssuePanel(_props: MemberPeriodIssuePanelProps) {
  return null;
}
