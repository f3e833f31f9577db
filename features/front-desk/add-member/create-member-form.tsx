/*
 * Draws the form for adding a member around one hook, which holds what was typed, the chosen
 * branch and referrer, the errors and the save. Submitting the details panel and pressing the
 * pinned button run the same save, and the inputs and the button are disabled while it is busy.
 * The referral depends on role and connection: staff who may manage it can search online and read
 * a note offline, and others see neither.
 */
import { useSelectedStaffRole } from "@/features/frame/selected-staff-role";
import { ReferralMemberSearch } from "@/features/members/referral/referral-member-search";
import { canManageReferral, memberReferralFailureCopy } from "@/features/members/referral/referral-rules";
import { ActionButton } from "@/ui/blocks/action-button";
import { Panel } from "@/ui/blocks/panel";
import { PinnedBar, Revealed } from "@/ui/blocks/pinned-bar";
import { StatusLine } from "@/ui/blocks/status-line";
import { Note } from "@/ui/text/note";
import { HomeBranchPanel } from "./home-branch-panel";
import { NewMemberPanel } from "./new-member-panel";
import { NOT_ADDED, useNewMember } from "./use-new-member";

type CreateMemberFormProps = { businessId: string; accountId: string; branches: readonly { id: string; name: string }[]; online: boolean };

/** Adds one member: online, or to be sent when the phone is online again. */
export function CreateMemberForm({ businessId, accountId, branches, online }: CreateMemberFormProps) {
  // The role is null until this session has an account answer, so the rule has to decide for null
  // too. When the answer comes, the form is drawn again and the referral panel can appear.
  const canRefer = canManageReferral(useSelectedStaffRole(businessId));
  // The hook is not told whether the phone is online; here that only chooses which panels are
  // drawn.
  const { typed, type, chosenBranchId, chooseBranch, referrer, errors, problem, busy, save } = useNewMember({ accountId, businessId, branches });

  return (
    <>
      {online ? null : (
        <Panel title="Offline" info={OFFLINE_INFO}>
          <Note text="No connection. The member sends when the phone is online." />
        </Panel>
      )}
      <NewMemberPanel typed={typed} errors={errors} disabled={busy} onType={type} onSubmit={save} />
      <HomeBranchPanel branches={branches} chosenId={chosenBranchId} error={errors.homeBranchId} disabled={busy} onChoose={chooseBranch} />
      {canRefer && online ? (
        <Panel title="Referral (optional)">
          <ReferralMemberSearch
            businessId={businessId}
            excludeMemberId={null}
            picked={referrer.chosen}
            disabled={busy}
            onPick={referrer.choose}
            onClear={() => referrer.choose(null)}
            onType={referrer.type}
          />
        </Panel>
      ) : null}
      {canRefer && !online ? (
        <Panel title="Referral" info={OFFLINE_REFERRAL_INFO}>
          <Note text={memberReferralFailureCopy.offline} />
        </Panel>
      ) : null}
      {problem ? (
        <Revealed>
          <Panel title={NOT_ADDED}>
            <StatusLine tone="danger" message={problem} />
          </Panel>
        </Revealed>
      ) : null}
      <PinnedBar>
        <ActionButton label={busy ? "Adding member…" : "Add member"} disabled={busy} onPress={save} />
      </PinnedBar>
    </>
  );
}

/**
 * Declared below the component that uses it, which works because it is read only when the form is
 * drawn, after the module has loaded.
 */
const OFFLINE_INFO = [
  "The member is saved on this phone and sent when the phone is online.",
  "Leave the number blank to let the gym counter assign it on send.",
];

const OFFLINE_REFERRAL_INFO = ["Referrals are online-only and are never queued.", "Set the referral from the member record when you are back online."];
