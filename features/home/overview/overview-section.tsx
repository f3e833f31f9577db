/*
 * Lays out the overview tab: a heading with the gym's name and day, then panels for figures,
 * arrivals, plans, growth, follow-ups and money. One hook supplies the summary and the money
 * reads, and the panels inside OnlineGate are drawn from the summary that it hands over. The role
 * decides which panels exist, while the money gate decides on the finance panel. Taps on figures
 * and follow-ups come back as links and are turned into navigation here.
 */
import { useRouter } from "expo-router";
import { StyleSheet, View } from "react-native";
import type { StaffRole } from "@/features/frame/role-rights";
import { TextPanel } from "@/features/frame/text-panel";
import { Panel } from "@/ui/blocks/panel";
import { DonutChart } from "@/ui/charts/donut-chart";
import { OnlineGate } from "@/ui/loading/online-gate";
import { useStill } from "@/ui/loading/use-still";
import { formatDay } from "@/ui/text/display-dates";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { ArrivalsByBranch } from "./arrivals-by-branch";
import { ArrivalsByHour } from "./arrivals-by-hour";
import { FinancePanel } from "./finance-panel";
import { FollowUpList } from "./follow-up-list";
import { KeyFigures } from "./key-figures";
import { MemberGrowth } from "./member-growth";
import { overviewCapabilities, planNote, planSlices } from "./overview-cards";
import { type OverviewLink, openOverviewLink } from "./overview-link";
import { useOverview } from "./use-overview";

/**
 * The role may be left out; it then becomes an empty string, which opens nothing.
 */
type OverviewSectionProps = { businessId: string; businessName: string; role?: StaffRole };

/** How the gym stands today, as far as this account may see it. */
export function OverviewSection({ businessId, businessName, role = "" }: OverviewSectionProps) {
  const router = useRouter();
  // Everything below draws from `still` and not from the hook's own result. A touch on the panels
  // calls hold, and both its end and its cancelling call release, so that a touch the system takes
  // over does not leave the hold in place.
  const { still, hold, release } = useStill(useOverview(businessId, role));
  const { today, money, reads, expected } = still;
  const { viewOverview, arrivalsByHour, growth } = overviewCapabilities(role);
  // This return has to stay below the hooks: React needs the same hooks in the same order on every
  // render, also when the role changes.
  if (!viewOverview)
    return <TextPanel title="Overview" text="The overview is not shared with this staff account. Ask the gym owner to grant access, then try again." />;
  // Binds the gym and the router once, so the panels hand over a link and need to know neither.
  const open = (link: OverviewLink) => openOverviewLink(link, businessId, router);
  return (
    <>
      <View>
        <ThemedText kind="heading" role="heading" aria-level={2}>
          Overview
        </ThemedText>
        <Note text={today.data ? `${businessName} · ${formatDay(today.data.businessDate)}` : businessName} />
      </View>
      <View onTouchStart={hold} onTouchEnd={release} onTouchCancel={release} style={[styles.panels, today.status === "loading" && styles.place]}>
        <OnlineGate isFigures state={today} what="today's summary" section="Overview">
          {(summary) => (
            <>
              <KeyFigures summary={summary} money={money} expected={expected} onOpen={open} />
              {arrivalsByHour ? <ArrivalsByHour businessId={businessId} summary={summary} /> : null}
              <Panel title="On a current plan" info={planNote}>
                <DonutChart title="Members" slices={planSlices(summary)} />
              </Panel>
              <ArrivalsByBranch summary={summary} />
              {growth ? <MemberGrowth businessId={businessId} /> : null}
              <Panel title="Needs attention" info={ATTENTION_INFO}>
                <FollowUpList facts={{ summary, ...money }} money={reads} onOpen={open} />
              </Panel>
              {money.showMoney ? <FinancePanel reads={reads} onOpen={() => router.push({ pathname: "/staff/live/finance", params: { businessId } })} /> : null}
            </>
          )}
        </OnlineGate>
      </View>
    </>
  );
}

/**
 * Stands below the component that uses it, which works because the component first runs after the
 * whole module has been evaluated.
 */
const ATTENTION_INFO = ["Only rows this account may read are listed.", "Pending reports are reports, not debts, and they never reduce a balance."];

const styles = StyleSheet.create({
  panels: { gap: 12 },
  // Higher than a screen, so that what follows is out of view when the panels arrive and push it down.
  place: { minHeight: 900 },
});
