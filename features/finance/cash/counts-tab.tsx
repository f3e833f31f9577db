import { StyleSheet, View } from "react-native";
import { ActionFeedback } from "@/features/finance/kit/attempt/action-feedback";
import { AttemptForm, type FormHost } from "@/features/finance/kit/attempt/attempt-form";
import { useBusinessApi } from "@/features/finance/kit/business-api";
import { BusinessApiUnavailable } from "@/features/finance/kit/business-api-unavailable";
import { FieldError } from "@/features/finance/kit/fields/field-error";
import { FinanceField } from "@/features/finance/kit/fields/finance-field";
import { statusLabel } from "@/features/finance/kit/money-words";
import { ListCard } from "@/features/finance/kit/records/list-card";
import { RecordRow } from "@/features/finance/kit/records/record-row";
import { ActionButton } from "@/ui/blocks/action-button";
import { formatDateTime } from "@/ui/text/display-dates";
import { formatMinorCurrency } from "@/ui/text/money-format";
import { Note } from "@/ui/text/note";
import { spacingTokens } from "@/ui/theme/tokens";
import type { CashSession, CashSessionDetail } from "./cash-records";
import type { CashContext } from "./use-cash-write";
import { type CountPurpose, useCounts } from "./use-counts";

const STARTS: readonly { purpose: CountPurpose; label: string }[] = [
  { purpose: "baseline", label: "Baseline count" },
  { purpose: "closing", label: "Closing count" },
  { purpose: "handover", label: "Handover count" },
];

type CountsTabProps = FormHost & { context: CashContext; session: CashSession; detail: CashSessionDetail; timezone: string | null };

export function CountsTab({ context, session, detail, timezone, ...host }: CountsTabProps) {
  const api = useBusinessApi(context.businessId);
  // The list may not have heard of it yet.
  const active = detail.session.activeCount;
  const { entries, change, problem, starting, completing, abandoning, busy, start, complete, abandon } = useCounts({ context, session, active, host });
  if (!api) return <BusinessApiUnavailable what="Counts" />;
  const started = (
    <AttemptForm {...starting} action="Count start" button={null}>
      {null}
    </AttemptForm>
  );
  if (!session.permissions.manage || session.state !== "open") {
    return (
      <>
        <Note text="Counts need this session’s management permission." />
        {/* Why no count was started, when the session has been closed meanwhile. */}
        {started}
      </>
    );
  }
  const isHeld = starting.form.attempt !== null;
  return (
    <>
      {detail.counts.length > 0 ? (
        <ListCard>
          {detail.counts.map(({ id, purpose, startedAt, state, countedAmountMinor }) => (
            <RecordRow
              key={id}
              title={`${statusLabel(purpose)} count`}
              meta={formatDateTime(startedAt, timezone)}
              status={statusLabel(state)}
              value={countedAmountMinor === null ? null : formatMinorCurrency(countedAmountMinor, session.currency)}
            />
          ))}
        </ListCard>
      ) : null}
      {isHeld ? started : null}
      {active ? (
        <>
          <FinanceField
            label={`Counted amount for the ${active.purpose} count (₹)`}
            keyboard="decimal-pad"
            value={entries.amount}
            onChangeText={(amount) => change({ amount })}
          />
          {problem ? <FieldError message={problem} /> : null}
          {completing.failure ? <ActionFeedback tone="error" message={completing.failure} /> : null}
          <ActionButton label={completing.pending ? "Completing…" : "Complete count"} disabled={busy} onPress={complete} />
          <Note kind="caption" text="A closing count closes the session." />
          <FinanceField label="Abandon reason" maxLength={500} value={entries.reason} onChangeText={(reason) => change({ reason })} />
          {abandoning.failure ? <ActionFeedback tone="error" message={abandoning.failure} /> : null}
          <ActionButton
            variant="quiet"
            label={abandoning.pending ? "Abandoning…" : "Abandon count"}
            disabled={busy || !entries.reason.trim()}
            onPress={abandon}
          />
        </>
      ) : (
        <View style={styles.starts}>
          {STARTS.map(({ purpose, label }) => (
            <ActionButton key={purpose} variant="quiet" label={label} disabled={busy} onPress={() => start(purpose)} />
          ))}
        </View>
      )}
      {isHeld ? null : started}
    </>
  );
}

const styles = StyleSheet.create({ starts: { flexDirection: "row", flexWrap: "wrap", gap: spacingTokens.sm } });
