import { useRouter } from "expo-router";
import { type ComponentProps, useRef, useState } from "react";
import { ReferralMemberSearch } from "@/features/members/referral/referral-member-search";
import { canManageReferral, memberReferralFailureCopy, type ReferralPick } from "@/features/members/referral/referral-rules";
import { useSelectedStaffRole } from "@/features/shell/selected-staff-role";
import { ActionButton } from "@/ui/action-button";
import { Field } from "@/ui/field";
import { Panel } from "@/ui/panel";
import { sharedStyles } from "@/ui/shared-styles";
import { ThemedText } from "@/ui/themed-text";
import { PinnedBar, Revealed } from "../desk-frame";
import { defaultMemberCreateBranch, type MemberCreateErrors, memberCreateLimits, validateMemberCreateDraft } from "./create-rules";
import { HomeBranchPanel } from "./home-branch-panel";
import { saveNewMember } from "./save-new-member";

type CreateMemberFormProps = { businessId: string; accountId: string; branches: readonly { id: string; name: string }[]; online: boolean };

type TypedField = keyof typeof memberCreateLimits;

const FIELDS: readonly ({ name: TypedField; label: string } & Pick<ComponentProps<typeof Field>, "autoComplete" | "keyboardType">)[] = [
  { name: "displayName", label: "Member name (required)", autoComplete: "name" },
  { name: "memberNumber", label: "Member number (optional)", autoComplete: "off" },
  { name: "phone", label: "Mobile number (optional)", autoComplete: "tel", keyboardType: "phone-pad" },
  { name: "email", label: "Email (optional)", autoComplete: "email", keyboardType: "email-address" },
];

/** Adds one member. What was typed stays until the member is saved, on the server or on this phone. */
export function CreateMemberForm({ businessId, accountId, branches, online }: CreateMemberFormProps) {
  const router = useRouter();
  const role = useSelectedStaffRole(businessId);
  const [typed, setTyped] = useState<Record<TypedField, string>>({ displayName: "", memberNumber: "", phone: "", email: "" });
  const [chosenBranchId, setChosenBranchId] = useState<string | null>(null);
  const [referrer, setReferrer] = useState<ReferralPick | null>(null);
  const [errors, setErrors] = useState<MemberCreateErrors>({});
  const [formError, setFormError] = useState("");
  const [busy, setBusy] = useState(false);
  const running = useRef(false);

  const save = async () => {
    if (running.current) return;
    setFormError("");
    const draft = validateMemberCreateDraft({ ...typed, homeBranchId: chosenBranchId ?? defaultMemberCreateBranch(branches) });
    setErrors(draft.kind === "invalid" ? draft.errors : {});
    if (draft.kind === "invalid") return;
    running.current = true;
    setBusy(true);
    const outcome = await saveNewMember({ accountId, businessId, input: draft.input, referrerId: referrer?.id ?? null });
    running.current = false;
    setBusy(false);
    if (outcome.kind === "saved") router.replace({ pathname: "/staff/live/members/[memberId]", params: { businessId, memberId: outcome.memberId } });
    else if (outcome.kind === "field") setErrors({ [outcome.field]: outcome.message });
    else setFormError(outcome.message);
  };

  return (
    <>
      {online ? null : (
        <Panel title="Offline" info={OFFLINE_INFO}>
          <ThemedText tone="muted" style={sharedStyles.meta}>
            No connection. The member sends when the phone is online.
          </ThemedText>
        </Panel>
      )}
      <Panel title="New member">
        {FIELDS.map(({ name, label, ...input }) => (
          <Field
            key={name}
            {...input}
            label={label}
            placeholder={label}
            maxLength={memberCreateLimits[name]}
            editable={!busy}
            value={typed[name]}
            onChangeText={(text) => setTyped((previous) => ({ ...previous, [name]: text }))}
            error={errors[name]}
            onSubmitEditing={save}
            returnKeyType="done"
          />
        ))}
      </Panel>
      <HomeBranchPanel branches={branches} chosenId={chosenBranchId} error={errors.homeBranchId} disabled={busy} onChoose={setChosenBranchId} />
      {canManageReferral(role) && online ? (
        <Panel title="Referral (optional)">
          <ReferralMemberSearch
            businessId={businessId}
            excludeMemberId={null}
            picked={referrer}
            disabled={busy}
            onPick={setReferrer}
            onClear={() => setReferrer(null)}
          />
        </Panel>
      ) : null}
      {canManageReferral(role) && !online ? (
        <Panel title="Referral" info={OFFLINE_REFERRAL_INFO}>
          <ThemedText tone="muted" style={sharedStyles.meta}>
            {memberReferralFailureCopy.offline}
          </ThemedText>
        </Panel>
      ) : null}
      {formError ? (
        <Revealed key={formError}>
          <Panel title="Could not add this member">
            <ThemedText tone="danger" role="alert" style={sharedStyles.meta}>
              {formError}
            </ThemedText>
          </Panel>
        </Revealed>
      ) : null}
      <PinnedBar>
        <ActionButton label={busy ? "Adding member…" : "Add member"} disabled={busy} onPress={save} />
      </PinnedBar>
    </>
  );
}

const OFFLINE_INFO = [
  "The member is saved on this phone and sent when the phone is online.",
  "Leave the number blank to let the gym counter assign it on send.",
];

const OFFLINE_REFERRAL_INFO = ["Referrals are online-only and are never queued.", "Set the referral from the member record when you are back online."];
