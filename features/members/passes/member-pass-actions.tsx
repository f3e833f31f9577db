import { StyleSheet, View } from "react-native";
import type { MemberPassPage } from "@/features/members/record/member-record";
import { ActionButton } from "@/ui/blocks/action-button";
import { StatusLine } from "@/ui/blocks/status-line";
import { Sheet } from "@/ui/sheets/sheet";
import { SheetColumn } from "@/ui/sheets/sheet-column";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { spacingTokens } from "@/ui/theme/tokens";
import { passButtonLabel } from "./pass-requests";
import { useMemberPass } from "./use-member-pass";

type MemberPassActionsProps = {
  passes: MemberPassPage;
  /** The staff member's own. */
  assignmentId: string;
  businessId: string;
  memberId: string;
  displayName: string;
  memberNumber: string;
  onChanged: () => void;
};

export function MemberPassActions(props: MemberPassActionsProps) {
  const pass = useMemberPass(props);
  return (
    <>
      <ActionButton label={pass.busy ? "Working…" : passButtonLabel(props.passes)} variant="quiet" disabled={pass.busy} onPress={pass.change} />
      <StatusLine tone="danger" message={pass.token ? "" : pass.error} />
      <PassTokenSheet pass={pass} />
    </>
  );
}

function PassTokenSheet({ pass: { token, busy, error, share, forget } }: { pass: ReturnType<typeof useMemberPass> }) {
  return (
    <Sheet visible={token !== null} title="Pass token" place="middle" motion="fade" onClose={forget}>
      <View style={styles.sheet}>
        <SheetColumn>
          <ThemedText kind="heading" role="heading" aria-level={2}>
            Pass token
          </ThemedText>
          <ThemedText kind="body" strong selectable style={styles.token}>
            {token}
          </ThemedText>
          <StatusLine tone="danger" message={error} />
          <Note text="Shown once. It is not stored on this phone and cannot be shown again — replace the pass if it is lost." />
          <ActionButton label={busy ? "Preparing…" : "Print / Share pass"} variant="quiet" disabled={busy} onPress={share} />
          <ActionButton label="Done" onPress={forget} />
        </SheetColumn>
      </View>
    </Sheet>
  );
}

const styles = StyleSheet.create({
  sheet: { flexShrink: 1, paddingTop: spacingTokens.lg },
  // Letters that stand apart are never drawn as one sign.
  token: { letterSpacing: 0.5 },
});
