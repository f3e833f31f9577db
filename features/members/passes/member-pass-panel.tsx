import { StyleSheet, View } from "react-native";
import { describeMemberPass } from "@/features/members/member-labels";
import type { MemberPanelContext } from "@/features/members/record/member-record";
import { Panel } from "@/ui/blocks/panel";
import { Pill } from "@/ui/blocks/status-chip";
import { Note } from "@/ui/text/note";
import type { StatusTone } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";
import { MemberPassActions } from "./member-pass-actions";

/** Not there while nobody can say which passes the member has. */
export function MemberPassPanel({ businessId, memberId, record, onChanged }: MemberPanelContext) {
  const { member, passes, context } = record;
  if (!passes) return null;
  const { status, history } = describeMemberPass(passes);
  const tone: StatusTone = passes.active ? "success" : status.toLowerCase().includes("no pass") ? "neutral" : "pending";
  return (
    <Panel title="Member passes">
      <View style={styles.summary}>
        <Pill label={status} tone={tone} />
        <Note text={history} />
      </View>
      {context ? (
        <MemberPassActions
          passes={passes}
          assignmentId={context.assignmentId}
          businessId={businessId}
          memberId={memberId}
          displayName={member.displayName}
          memberNumber={member.memberNumber}
          onChanged={onChanged}
        />
      ) : null}
    </Panel>
  );
}

const styles = StyleSheet.create({ summary: { flexDirection: "row", flexWrap: "wrap", alignItems: "center", gap: spacingTokens.sm } });
