import type { Href } from "expo-router";
import { type MoreLinkVisibility, moreLinkVisibility, type StaffRole } from "@/features/frame/role-rights";
import type { IconName } from "@/ui/theme/icon";

type MoreLinkId = Exclude<keyof MoreLinkVisibility, "sign-out">;

type MenuEntry = {
  id: MoreLinkId;
  label: string;
  /** Says in a word or two what is there. */
  detail: string;
  icon: IconName;
  pathname: Extract<Href, string>;
};

export const MORE_MENU_ENTRIES = [
  { id: "team", label: "Team & branches", detail: "Roster", icon: "people-outline", pathname: "/staff/live/(tabs)/more/team" },
  { id: "settings", label: "Settings", detail: "Gym and payments", icon: "cog-outline", pathname: "/staff/live/(tabs)/more/settings" },
  { id: "plans", label: "Membership plans", detail: "Catalog and prices", icon: "pricetag-outline", pathname: "/staff/live/(tabs)/more/plans" },
  { id: "announcements", label: "Announcements", detail: "Notices", icon: "megaphone-outline", pathname: "/staff/live/(tabs)/more/announcements" },
  { id: "notifications", label: "Notifications", detail: "Staff inbox", icon: "notifications-outline", pathname: "/staff/live/(tabs)/more/notifications" },
  { id: "display", label: "Gym display", detail: "Reception QR", icon: "qr-code-outline", pathname: "/staff/live/display" },
  { id: "needs-attention", label: "Needs attention", detail: "Unsent saves", icon: "alert-circle-outline", pathname: "/staff/live/needs-attention" },
] as const satisfies readonly MenuEntry[];

export const MORE_MENU_GROUPS: readonly { title: string; ids: readonly MoreLinkId[] }[] = [
  { title: "Gym", ids: ["team", "settings", "display"] },
  { title: "Members", ids: ["plans", "announcements", "notifications"] },
  { title: "Support", ids: ["needs-attention"] },
];

export type MenuGroup = { title: string; entries: readonly (typeof MORE_MENU_ENTRIES)[number][] };

/** What the role may open; a group without any entry is left out. */
export function visibleMenuGroups(role: StaffRole | null, canSendAnnouncements: boolean): MenuGroup[] {
  const visible = moreLinkVisibility(role, canSendAnnouncements);
  return MORE_MENU_GROUPS.map(({ title, ids }) => ({ title, entries: MORE_MENU_ENTRIES.filter(({ id }) => ids.includes(id) && visible[id]) })).filter(
    ({ entries }) => entries.length > 0,
  );
}
