/*
 * Lists attendance grants first and finance grants under a heading of their own, both through
 * GrantRow. The attendance rows arrive from grantHistory with their label and scope worked out,
 * while finance rows have theirs looked up here.
 */
import { financeCapabilityLabel } from "@/features/finance/kit/finance-capabilities";
import { SettingRow } from "@/features/settings/setting-row";
import { grantHistory, grantScopeLabel, type TeamAssignment } from "@/features/team/model/permission-model";
import { Panel } from "@/ui/blocks/panel";
import { formatDateTime } from "@/ui/text/display-dates";
import { GroupHeading } from "@/ui/text/group-heading";
import { ThemedText } from "@/ui/text/themed-text";

/** What the person holds now. */
export function GrantsPanel({ assignment }: { assignment: TeamAssignment }) {
  // An empty list brings up the no-grant sentence, which speaks for attendance alone: finance
  // grants can still follow below it.
  const history = grantHistory(assignment);
  return (
    <Panel title="Grants" info="Finance permissions change on this staff member's permissions page, under Finance.">
      {history.length === 0 ? (
        <ThemedText kind="body" tone="muted">
          No attendance grant is active.
        </ThemedText>
      ) : null}
      {history.map(({ id, ...grant }) => (
        <GrantRow key={id} {...grant} />
      ))}
      {assignment.financeGrants.length > 0 ? <GroupHeading text="Finance" /> : null}
      {assignment.financeGrants.map((grant) => (
        <GrantRow key={grant.id} label={financeCapabilityLabel(grant.capability)} scope={grantScopeLabel(grant)} grantedAt={grant.grantedAt} />
      ))}
    </Panel>
  );
}

/**
 * Expects label and scope as finished text and formats just the time.
 */
export function GrantRow({ label, scope, grantedAt }: { label: string; scope: string; grantedAt: string }) {
  return <SettingRow title={label} detail={`${scope} · granted ${formatDateTime(grantedAt)}`} />;
}
