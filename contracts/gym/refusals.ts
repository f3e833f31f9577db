/** Why the service refuses calls about branches and the gym itself; the phone tells them apart by these very words. */
export type GymRefusal =
  | "branch already deactivated"
  | "branch is deactivated"
  | "branch is not deactivated"
  | "branch name already exists"
  | "branch_has_active_members"
  | "branch_has_active_staff_grants"
  | "branch_has_open_cash_session"
  | "choose a different branch"
  | "last_active_branch"
  | "no active members on this branch"
  | "target branch is deactivated"
  | "the branches or their check-in modes have changed"
  | "the check-in mode was changed by somebody else"
  | "this time zone is not known";
