/*
 * Draws the check-in of one member and feeds its parts from a single state. Until the attempt is
 * over, the record button and the outcome card are shown; once the visit is recorded or kept, a
 * result panel takes their place. Choosing a branch, recording, resolving and starting another
 * visit all go through the same live check-in object, while the entitlement is asked for
 * separately and serves only the recorded panel.
 */
import { StyleSheet, View } from "react-native";
import { TextPanel } from "@/features/frame/text-panel";
import { memberStatusLabels } from "@/features/members/member-labels";
import { MemberPhotoAvatar } from "@/features/members/photos/member-avatar";
import { ActionButton } from "@/ui/blocks/action-button";
import { Panel } from "@/ui/blocks/panel";
import { PinnedBar, Revealed } from "@/ui/blocks/pinned-bar";
import { Row } from "@/ui/blocks/row";
import { BranchChoice } from "@/ui/forms/branch-choice";
import { Note } from "@/ui/text/note";
import { ThemedText } from "@/ui/text/themed-text";
import { spacingTokens } from "@/ui/theme/tokens";
import { BackToMember } from "./back-to-member";
import { CheckInOutcomePanel } from "./check-in-outcome-panel";
import { checkInBranchOptions } from "./check-in-state";
import { RecordedVisitPanel, SavedOnPhonePanel } from "./recorded-panels";
import { useEntitlement } from "./use-entitlement";
import { type LiveCheckIn, type LiveCheckInProps, useLiveCheckIn } from "./use-live-check-in";

/** Member, branch, and one button in reach of the thumb. */
export function LiveCheckInForm(props: LiveCheckInProps) {
  const { accountId, businessId, member, branches, onRefreshContext } = props;
  // Handed down to the panels instead of being called in each of them, so that branch, button and
  // outcome speak of the same attempt.
  const checkIn = useLiveCheckIn(props);
  const { state } = checkIn;
  // The answer is shown only after the visit is recorded, yet isOpen is true before that, in
  // "idle" and "failed". It depends on the chosen branch, so another choice asks a different
  // question.
  const entitlement = useEntitlement({
    businessId,
    memberId: member.id,
    branchId: state.branchId,
    isOpen: state.status === "idle" || state.status === "failed",
  });
  const isSaving = state.status === "saving";
  // Leaving is closed in the two states that wait for an answer about the visit. The same element
  // serves both layouts below, of which one is rendered at a time.
  const wayBack = <BackToMember businessId={businessId} memberId={member.id} disabled={isSaving || state.status === "resolving"} />;
  // The archived notice is text only; whether the record button is open is decided by mayRecord.
  return (
    <>
      <MemberPanel businessId={businessId} member={member} />
      {member.status !== "active" ? <TextPanel title="Member archived" text="Archived members cannot be checked in." /> : null}
      <BranchPanel checkIn={checkIn} branches={branches} />
      {state.status === "recorded" || state.status === "kept" ? (
        <Revealed>
          {state.status === "recorded" ? (
            <RecordedVisitPanel
              visit={state.visit}
              entitlement={entitlement}
              memberName={member.displayName}
              branches={branches}
              onRecordAnother={checkIn.recordAnother}
            />
          ) : (
            <SavedOnPhonePanel scope={{ accountId, businessId }} requestKey={state.requestKey} memberName={member.displayName} tappedAt={state.tappedAt} />
          )}
          {wayBack}
        </Revealed>
      ) : (
        <>
          <PinnedBar>
            <ActionButton label={isSaving ? "Recording live visit…" : "Record live check-in"} disabled={!checkIn.mayRecord} onPress={checkIn.record} />
          </PinnedBar>
          <CheckInOutcomePanel checkIn={checkIn} onRefreshContext={onRefreshContext} />
          {wayBack}
        </>
      )}
    </>
  );
}

/**
 * A status without an entry in memberStatusLabels is shown by its raw value instead of leaving the
 * row blank.
 */
function MemberPanel({ businessId, member }: Pick<LiveCheckInProps, "businessId" | "member">) {
  return (
    <Panel title="Member" info={MEMBER_INFO}>
      <View style={styles.member}>
        <MemberPhotoAvatar businessId={businessId} memberId={member.id} name={member.displayName} size={56} />
        <View style={styles.names}>
          <ThemedText kind="heading" role="heading" aria-level={2}>
            {member.displayName}
          </ThemedText>
          <Note text={member.memberNumber} />
        </View>
      </View>
      <Row label="Member status" value={memberStatusLabels[member.status] ?? member.status} />
    </Panel>
  );
}

const MEMBER_INFO = ["This records a staff-observed visit.", "It does not determine eligibility for entry; the recorded period basis is informational only."];

function BranchPanel({ checkIn, branches }: { checkIn: LiveCheckIn; branches: LiveCheckInProps["branches"] }) {
  const { state, chooseBranch } = checkIn;
  // A saved note fixes the branch even after a failure. The reducer itself refuses a new branch
  // only while saving; otherwise it starts a new attempt with saved set to null, and the form
  // would lose sight of one whose outcome is still open. So "failed" with a note stays fixed, and
  // "failed" without one may change.
  const isFixed = (state.status !== "idle" && state.status !== "failed") || state.saved !== null;
  if (branches.length === 0) return <TextPanel title="Visit branch" text="No branch is available for this gym." />;
  return (
    <Panel title="Visit branch">
      <BranchChoice name="Visit branch" branches={checkInBranchOptions(branches)} selectedId={state.branchId} disabled={isFixed} onSelect={chooseBranch} />
      {state.branchId ? null : <Note text="Choose a branch to record this visit." />}
    </Panel>
  );
}

/**
 * The names take the width left beside the photo, so a long name wraps instead of running past the
 * edge.
 */
const styles = StyleSheet.create({
  member: { flexDirection: "row", alignItems: "center", gap: spacingTokens.md },
  names: { flex: 1, gap: 2 },
});
