/*
 * Describes the links of the "More" menu and picks those that a role may see. The entries form one
 * flat list, each naming its group; `visibleMenuGroups` asks the role rights for a flag per link
 * and sorts what is left under the group titles. A panel can then draw a group without knowing
 * anything about roles.
 */
import type { Href } from "expo-router";
import { type MoreLinkVisibility, moreLinkVisibility, type StaffRole } from "@/features/frame/role-rights";
import type { IconName } from "@/ui/theme/icon";

/**
 * The groups appear in this order, wherever their entries stand in the list below.
 */
const GROUPS = ["Gym", "Members", "Support"] as const;

type MenuEntry = {
  /**
   * Also the key under which the link's right is looked up, so an entry cannot be added without a
   * flag for it in `MoreLinkVisibility`.
   */
  id: Exclude<keyof MoreLinkVisibility, "sign-out">;
  group: (typeof GROUPS)[number];
  label: string;
  /** Says in a word or two what is there. */
  detail: string;
  icon: IconName;
  /**
   * Just the string form of a route, because the menu panel puts it into an object with its own
   * params.
   */
  pathname: Extract<Href, string>;
};

/**
 * Within a group this order is the order on screen. `satisfies` checks the entries but keeps their
 * literal types, so a path stays one exact route and is not widened to any string.
 */
const MORE_MENU_ENTRIES = [
  { id: "team", group: "Gym", label: "Team & branches", detail: "Roster", icon: "people-outline", pathname: "/staff/live/(tabs)/more/team" },
  { id: "settings", group: "Gym", label: "Settings", detail: "Gym and payments", icon: "cog-outline", pathname: "/staff/live/(tabs)/more/settings" },
  { id: "display", group: "Gym", label: "Gym display", detail: "Reception QR", icon: "qr-code-outline", pathname: "/staff/live/display" },
  {
    id: "plans",
    group: "Members",
    label: "Membership plans",
    detail: "Catalog and prices",
    icon: "pricetag-outline",
    pathname: "/staff/live/(tabs)/more/plans",
  },
  {
    id: "announcements",
    group: "Members",
    label: "Announcements",
    detail: "Notices",
    icon: "megaphone-outline",
    pathname: "/staff/live/(tabs)/more/announcements",
  },
  {
    id: "notifications",
    group: "Members",
    label: "Notifications",
    detail: "Staff inbox",
    icon: "notifications-outline",
    pathname: "/staff/live/(tabs)/more/notifications",
  },
  {
    id: "needs-attention",
    group: "Support",
    label: "Needs attention",
    detail: "Unsent saves",
    icon: "alert-circle-outline",
    pathname: "/staff/live/needs-attention",
  },
] as const satisfies readonly MenuEntry[];

export type MenuGroup = { title: string; entries: readonly (typeof MORE_MENU_ENTRIES)[number][] };

/** What the role may open; a group without any entry is left out. */
export function visibleMenuGroups(role: StaffRole | null, canSendAnnouncements: boolean): MenuGroup[] {
  const visible = moreLinkVisibility(role, canSendAnnouncements);
  // For a trainer, "Members" is first built with an empty list and then dropped by the second
  // filter, so no panel is left with a bare title.
  return GROUPS.map((title) => ({ title, entries: MORE_MENU_ENTRIES.filter(({ id, group }) => group === title && visible[id]) })).filter(
    ({ entries }) => entries.length > 0,
  );
}
