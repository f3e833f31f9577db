import type { Ref } from "react";
import type { HostInstance } from "react-native";
import { ActionButton } from "@/ui/blocks/action-button";
import { Row } from "@/ui/blocks/row";
import { StatusLine } from "@/ui/blocks/status-line";
import { Field } from "@/ui/forms/field";
import { memberHitLabel, memberSearchMaxLength } from "./payment-report";
import { Choices, ReportPanel } from "./report-panel";
import type { useMemberSearch } from "./use-member-search";
import type { SelectedMember } from "./use-report-draft";

type MemberPanelProps = {
  search: ReturnType<typeof useMemberSearch>;
  member: SelectedMember | null;
  error: string | undefined;
  disabled: boolean;
  onSelect: (member: SelectedMember | null) => void;
  ref: Ref<HostInstance>;
};

export function MemberPanel({ search, member, error, disabled, onSelect, ref }: MemberPanelProps) {
  const { status, hits } = search.state;
  const searching = status === "searching";
  return (
    <ReportPanel ref={ref} title="Member">
      <Field
        label="Search members on roll by name or number"
        placeholder="Name or member number"
        value={search.text}
        onChangeText={search.setText}
        maxLength={memberSearchMaxLength}
        returnKeyType="search"
        onSubmitEditing={search.runSearch}
        invalid={Boolean(error)}
        editable={!disabled}
        autoComplete="off"
      />
      <ActionButton label={searching ? "Searching…" : "Search members"} disabled={searching || disabled} onPress={search.runSearch} />
      <StatusLine message={error} tone="danger" />
      {status === "failed" ? <StatusLine message="Member search could not be completed. Try again." tone="danger" /> : null}
      {status === "found" && hits.length === 0 ? <StatusLine message="No members on roll match." /> : null}
      <Choices
        name="Members found"
        options={hits.map((hit) => ({ value: hit.id, label: `${hit.displayName} · ${hit.memberNumber}` }))}
        selected={member?.id}
        disabled={searching || disabled}
        onSelect={(id) => {
          const hit = hits.find((found) => found.id === id);
          if (!hit) return;
          search.hideHits();
          onSelect({ id, label: memberHitLabel(hit) });
        }}
      />
      {member ? (
        <>
          <Row label="Selected" value={member.label} />
          <ActionButton label="Change member" variant="quiet" disabled={disabled} onPress={() => onSelect(null)} />
        </>
      ) : null}
    </ReportPanel>
  );
}
