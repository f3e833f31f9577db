/*
 * Sums up the day in four figures, a chart by hour and a comparison with last week. The figures
 * arrive ready counted in stats, while the chart is counted here from the visits, so the caller
 * must build both from the same list for them to agree. Invalid visits are left out before the
 * hours are counted in the given zone.
 */
import { formatDuration } from "@/data/local/business-date";
import { averageStayNote, stillInsideNote } from "@/features/attendance/attendance-notes";
import { type ArrivalStats, hourLabels, hourlyCounts, withoutInvalid } from "@/features/attendance/attendance-rules";
import { Metric, Metrics } from "@/ui/blocks/metric";
import { Panel } from "@/ui/blocks/panel";
import { BarChart } from "@/ui/charts/bar-chart";
import { formatHour } from "@/ui/text/display-dates";
import { Note } from "@/ui/text/note";
import type { AttendanceDayVisit } from "./use-arrivals";

type DaySummaryProps = {
  stats: ArrivalStats;
  visits: readonly AttendanceDayVisit[];
  timezone: string;
  /** Null until it was read. */
  lastWeekArrivals: number | null;
};

export function DaySummary({ stats, visits, timezone, lastWeekArrivals }: DaySummaryProps) {
  // A null average shows as a dash, which keeps "no average" apart from a stay of zero. A single
  // uncovered visit is enough for the warning tone.
  const { arrivals, inside, averageStaySeconds, uncovered } = stats;
  return (
    <Panel title="Day summary" info={[stillInsideNote, averageStayNote, `Times follow ${timezone}.`]}>
      <Metrics>
        <Metric label="Arrivals" value={String(arrivals)} />
        <Metric label="Still inside" value={String(inside)} tone="success" />
        <Metric label="Average stay" value={averageStaySeconds === null ? "—" : formatDuration(averageStaySeconds)} />
        <Metric label="No membership" value={String(uncovered)} tone={uncovered > 0 ? "warning" : "text"} />
      </Metrics>
      <BarChart
        title="Check-ins by arrival hour"
        height={150}
        values={hourlyCounts(withoutInvalid(visits), timezone)}
        labels={hourLabels().map((hour) => formatHour(Number(hour)))}
      />
      <Note text={lastWeekArrivals === null ? "Last week’s same weekday could not be read." : `${lastWeekArrivals} arrivals the same weekday last week.`} />
    </Panel>
  );
}
