/** Why the service refuses calls about staff and their rights; the phone tells them apart by these very words. */
export type TeamRefusal =
  | "active non-owner staff assignment not found"
  | "assignment already ended"
  | "assignment_has_open_cash_session"
  | "assignment_has_pending_handover"
  | "owner assignment cannot end"
  | "staff assignment changed"
  | "staff assignment has ended"
  | "staff branch move changed; reload the staff member"
  | "staff member is already at this branch"
  | "target branch is deactivated"
  | "this staff tier cannot hold the requested capability"
  | `active ${string} grant already exists`
  | `${string} grant is already revoked`;
