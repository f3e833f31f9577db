/*
 * Turns a home summary into eight labelled counts and renders each as a metric, in the order in
 * which the list names them.
 */
import { Metric, Metrics } from "@/ui/blocks/metric";
import type { HomeSummary } from "./derive-local-home-summary";

export function TodayFigures({ summary }: { summary: HomeSummary }) {
  return (
    <Metrics>
      {figuresOf(summary).map(([label, value]) => (
        <Metric key={label} label={label} value={String(value)} />
      ))}
    </Metrics>
  );
}

/**
 * The label also serves as the React key above, so two figures must not share one.
 */
function figuresOf({ members, periods, visitsToday }: HomeSummary): [label: string, value: number][] {
  return [
    ["Active members", members.active],
    ["Archived members", members.archived],
    ["Current period", periods.activeWithCurrentPeriod],
    ["No current period", periods.activeWithoutCurrentPeriod],
    ["Expiring within 7 days", periods.expiringSoon],
    ["Visits today", visitsToday.total],
    ["Distinct members today", visitsToday.distinctMembers],
    ["Covered visits today", visitsToday.covered],
  ];
}
