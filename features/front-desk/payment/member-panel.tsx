/*
 * Lets staff search for a member and shows the chosen one below the search box. The search state
 * and the choice both live in the parent: a picked hit goes up through `onSelect` and comes back
 * as `member`.
 */
import type { Ref } from "react";
import type { HostInstance, TextInputInstance } from "react-native";
import { INCOMPLETE_COPY } from "@/features/front-desk/incomplete-copy";
import { ActionButton } from "@/ui/blocks/action-button";
import { Row } from "@/ui/blocks/row";
import { MemberSearch } from "@/ui/forms/member-search";
import { memberHitLabel } from "./payment-report";
import { ReportPanel } from "./report-panel";
import type { useMemberSearch } from "./use-member-search";
import type { SelectedMember } from "./use-report-draft";

type MemberPanelProps = {
  search: ReturnType<typeof useMemberSearch>;
  member: SelectedMember | null;
  error: string | undefined;
  disabled: boolean;
  /**
   * Null takes the choice back, which is what "Change member" sends.
   */
  onSelect: (member: SelectedMember | null) => void;
  /**
   * Points at the whole panel, for scrolling to it, while `inputRef` points at the text input, for
   * the focus.
   */
  ref: Ref<HostInstance>;
  inputRef: Ref<TextInputInstance>;
};

export function MemberPanel({ search, member, error, disabled, onSelect, ref, inputRef }: MemberPanelProps) {
  return (
    <ReportPanel ref={ref} title="Member">
      <MemberSearch
        ref={inputRef}
        label="Search members on roll by name or number"
        text={search.text}
        onChangeText={search.setText}
        state={search.state}
        onSearch={search.runSearch}
        onPick={(hit) => {
          search.hideHits();
          // The label is made once, at the pick, so the "Selected" row does not depend on the hits
          // still being there.
          onSelect({ id: hit.id, label: memberHitLabel(hit) });
        }}
        error={error}
        nobody={search.state.isPartial ? INCOMPLETE_COPY : "No members on roll match."}
        disabled={disabled}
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
