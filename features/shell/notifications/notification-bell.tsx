import type { StaffRole } from "../role-tables";

type NotificationBellProps = {
  businessId: string | null | undefined;
  role: StaffRole | null | undefined;
};

/** The number of unread notifications of the gym, and the way to them, for owners and admins. */
export function NotificationBell(_props: NotificationBellProps) {
  return null;
}
