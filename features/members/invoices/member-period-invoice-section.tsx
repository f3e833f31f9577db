import type { LocalPeriod } from "@/data/local/readers";
import type { StaffRole } from "@/features/frame/role-tables";
import type { MemberInvoice } from "@/features/members/record/member-record";

export type MemberPeriodInvoiceSectionProps = {
  accountId: string;
  businessId: string;
  memberStatus: "active" | "archived";
  role: StaffRole | null;
  /** The one that started last comes first. */
  periods: readonly LocalPeriod[];
  initialInvoices: readonly MemberInvoice[] | null;
  registerAccessDenied: boolean;
  /** After every issued invoice. */
  onChanged: () => void;
};

/** Stands at the foot of the periods, only for a record that came from the server. */
export function MemberPeriodInvoiceSection(_props: MemberPeriodInvoiceSectionProps) {
  return null;
}
