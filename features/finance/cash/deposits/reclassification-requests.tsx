/*
 * Lists the waiting reclassification requests of one cash removal and puts an approve and a reject
 * button under those the caller may decide. The query, the state of the running decision and both
 * actions are passed in as one object, so nothing is held here. A failed decision is told once
 * below the whole list, not beside the request it was for.
 */
import { StyleSheet, View } from "react-native";
import { ActionFeedback } from "@/features/finance/kit/attempt/action-feedback";
import { statusLabel } from "@/features/finance/kit/money-words";
import { QueryPanel } from "@/features/finance/kit/records/query-panel";
import { RecordRow } from "@/features/finance/kit/records/record-row";
import { ActionButton } from "@/ui/blocks/action-button";
import { WrapRow } from "@/ui/blocks/wrap-row";
import { formatMinorCurrency } from "@/ui/text/money-format";
import { Note } from "@/ui/text/note";
import { spacingTokens } from "@/ui/theme/tokens";
import type { ReclassificationRequests as Requests } from "./use-reclassification-requests";

/**
 * Amounts are minor units shown in the `currency` passed in, so it has to be the one the removal
 * was counted in. A title shows only the first eight characters of an id, while the key and both
 * decisions use the full one.
 */
export function ReclassificationRequests({ requests, currency }: { requests: Requests; currency: string }) {
  const { query, pending, failure, approve, reject } = requests;
  // All requests share one `pending`, so while one decision runs, every button of the list reads
  // "Working…" and is disabled. No second decision can be pressed until the first has ended.
  const decision = (label: string, onPress: () => void) => (
    <ActionButton variant="quiet" label={pending ? "Working…" : label} disabled={pending} onPress={onPress} />
  );
  return (
    <>
      <QueryPanel query={query} what="reclassification requests" section="Finance">
        {(waiting) =>
          waiting.length === 0 ? (
            <Note text="No pending reclassification requests for this removal." />
          ) : (
            waiting.map(({ id, kind, canDecide, amountMinor }) => (
              <View key={id} style={styles.request}>
                <View style={styles.row}>
                  <RecordRow
                    title={`Request ${id.slice(0, 8)}`}
                    meta={`${statusLabel(kind)} · ${canDecide ? "Waiting for you" : "Decided elsewhere"}`}
                    value={formatMinorCurrency(amountMinor, currency)}
                  />
                </View>
                {canDecide ? (
                  <WrapRow>
                    {decision("Approve", () => approve(id))}
                    {decision("Reject", () => reject(id))}
                  </WrapRow>
                ) : null}
              </View>
            ))
          )
        }
      </QueryPanel>
      {failure ? <ActionFeedback tone="error" message={failure.message} /> : null}
    </>
  );
}

const styles = StyleSheet.create({
  request: { gap: spacingTokens.xs },
  // The row brings its own margin, and stands in a card that has one.
  row: { marginHorizontal: -spacingTokens.lg },
});
