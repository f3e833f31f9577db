/** The role text of a staff membership. Roles that the tables don't know, like none at all, get only what everybody gets. */
export type StaffRole = string;

type Role = StaffRole | null | undefined;

const isOwner = (role: Role): boolean => role === "owner";
const isManager = (role: Role): boolean => role === "owner" || role === "admin";
const isStaff = (role: Role): boolean => isManager(role) || role === "reception";

export type TabVisibility = Record<"today" | "members" | "attendance" | "finance" | "more", boolean>;

export function tabVisibility(role: Role): TabVisibility {
  return { today: true, members: isStaff(role), attendance: true, finance: true, more: true };
}

export type MoreLinkVisibility = Record<
  "team" | "settings" | "announcements" | "notifications" | "plans" | "needs-attention" | "display" | "sign-out",
  boolean
>;

export function moreLinkVisibility(role: Role, canSendAnnouncements: boolean): MoreLinkVisibility {
  return {
    team: true,
    settings: true,
    announcements: canSendAnnouncements,
    notifications: isManager(role),
    plans: isStaff(role),
    "needs-attention": true,
    display: true,
    "sign-out": true,
  };
}

export type PlanCapabilities = {
  read: boolean;
  edit: boolean;
  /** May read the earlier prices of a plan. */
  history: boolean;
  /** Sees why each price was changed. */
  historyReason: boolean;
};

export function planCapabilities(role: Role): PlanCapabilities {
  return { read: isStaff(role), edit: isOwner(role), history: isStaff(role), historyReason: isManager(role) };
}

export type SettingsCapabilities = { manage: boolean };

export function settingsCapabilities(role: Role): SettingsCapabilities {
  return { manage: isOwner(role) };
}

export function canRecordAttendance(role: Role): boolean {
  return isStaff(role);
}

/** `denied`: the server refused to say what the account may see. */
export function canSeeFinanceMoney(role: Role, grants: readonly unknown[], denied = false): boolean {
  return isOwner(role) || (!denied && grants.length > 0);
}
