/*
 * Shows staff the outcome of one pass scan: a sign for the visit, whether it was newly recorded or
 * replayed, a branch warning where there is one, and muted details below. It keeps no state; what
 * it draws is derived from the result it is handed, and the button only calls back. Two helpers
 * word the entitlement and the attribution, and a null from the former drops its line.
 */
import { branchWarningStaffCopy } from "@/features/attendance/attendance-notes";
import { decideVisitSign } from "@/features/attendance/decide-visit-sign";
import { VisitSign } from "@/features/attendance/visit-sign";
import { AlertText } from "@/features/frame/alert-text";
import { ActionButton } from "@/ui/blocks/action-button";
import { Panel } from "@/ui/blocks/panel";
import { formatDateTime } from "@/ui/text/display-dates";
import { ThemedText } from "@/ui/text/themed-text";
import { basisExpiryLabel, passBasisLabels, passEntitlementLabel } from "./pass-scan-rules";
import type { ScanResult } from "./use-pass-scan";

type ScanResultCardProps = { result: ScanResult; onScanNext: () => void };

export function ScanResultCard({ result, onScanNext }: ScanResultCardProps) {
  // A visit found by looking up a lost answer also has replayed set, by usePassScan, so it appears
  // here as a saved scan and not as a new one.
  const { member, visit, replayed, alreadyCheckedInToday } = result;
  return (
    <Panel title={replayed ? "Saved scan" : "Recorded"}>
      <VisitSign name={member.displayName} at={visit.arrivedAt} sign={decideVisitSign(visit, result.entitlement)} />
      <AlertText text={`${replayed ? "Saved scan replayed" : "Visit recorded"}: ${member.displayName} · ${member.memberNumber}`} />
      {visit.branchWarning ? (
        <ThemedText kind="body" tone="warning">
          {branchWarningStaffCopy}
        </ThemedText>
      ) : null}
      {[
        formatDateTime(visit.arrivedAt),
        entitlementLine(result),
        attributionLine(result),
        alreadyCheckedInToday ? "Hint: this member already checked in today at this branch." : "No earlier arrival today at this branch.",
      ].map((line) =>
        line ? (
          <ThemedText key={line} kind="body" tone="muted">
            {line}
          </ThemedText>
        ) : null,
      )}
      <ActionButton label="Scan next" onPress={onScanNext} />
    </Panel>
  );
}

function entitlementLine({ entitlement }: ScanResult): string | null {
  if (!entitlement) return null;
  const { validUntil } = entitlement;
  const label = passEntitlementLabel(entitlement);
  // Without an end the label stands alone; otherwise the unformatted value follows in brackets.
  return validUntil ? `${label} Until ${formatDateTime(validUntil)} (${validUntil}).` : label;
}

function attributionLine({ basis: { code, accessExpiresAt } }: ScanResult): string {
  // The leading space belongs to the expiry, so that a basis without one leaves no blank after the
  // full stop.
  const expiry = accessExpiresAt ? ` ${basisExpiryLabel(formatDateTime(accessExpiresAt))}` : "";
  return `Attribution: ${passBasisLabels[code]} — informational only.${expiry}`;
}
