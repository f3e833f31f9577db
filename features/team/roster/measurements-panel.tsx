/*
 * Lists the reception staff with a checkbox each and sends a press straight to the measurement
 * switch hook. The ticks come from the rows passed in and not from local state, so a box changes
 * only when new rows arrive.
 */
import { OutcomeLine } from "@/ui/blocks/outcome-line";
import { Panel } from "@/ui/blocks/panel";
import { CheckRow } from "@/ui/forms/check-row";
import { ThemedText } from "@/ui/text/themed-text";
import { type MeasurementRow, useMeasurementSwitch } from "./use-team";

/** Chooses who of the reception may see body measurements. */
export function MeasurementsPanel(props: { rows: readonly MeasurementRow[]; businessId: string }) {
  const { rows } = props;
  // One busy flag and one status serve the whole list: while a change is under way every row is
  // locked, and the line at the bottom tells the outcome of the latest one.
  const { busy, status, change } = useMeasurementSwitch(props);
  return (
    <Panel
      title="Measurements access"
      info="Body measurements are personal health data. Owners and administrators can always record and see them; choose which reception staff may too."
    >
      {rows.length === 0 ? (
        <ThemedText kind="body" tone="muted">
          No reception staff yet. Owners and administrators can always record measurements.
        </ThemedText>
      ) : null}
      {rows.map((row) => (
        <CheckRow
          key={row.assignmentId}
          label={row.displayName}
          detail={row.canRecord ? "Can record and see" : "Cannot record measurements"}
          checked={row.canRecord}
          disabled={busy}
          onPress={() => change(row)}
        />
      ))}
      <OutcomeLine {...status} />
    </Panel>
  );
}
