import type { useRouter } from "expo-router";

/** Where a figure or a follow-up leads. The label is the hint of its row. */
export type OverviewLink = { label: string } & (
  | { kind: "members"; membership?: "expiring_soon" | "none" }
  | { kind: "attendance" }
  | { kind: "finance"; section: "payments" | "invoices" }
);

/** The parts of the members list that the links open. The list stays as it was left, so its whole is a part of its own. */
const SEGMENTS = { expiring_soon: "expiring", none: "none", all: "all" };

export function openOverviewLink(link: OverviewLink, businessId: string, router: Pick<ReturnType<typeof useRouter>, "push">): void {
  switch (link.kind) {
    case "members":
      router.push({ pathname: "/staff/live/members", params: { businessId, segment: SEGMENTS[link.membership ?? "all"] } });
      break;
    case "attendance":
      router.push({ pathname: "/staff/live/attendance", params: { businessId } });
      break;
    case "finance":
      // For balances the tab opens on its overview.
      router.push({ pathname: "/staff/live/finance", params: { businessId, ...(link.section === "payments" && { section: "payments" }) } });
  }
}
