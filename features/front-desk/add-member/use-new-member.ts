import { useFocusEffect, useRouter } from "expo-router";
import { useCallback, useState } from "react";
import { useOneAtATime } from "@/data/saves/use-one-at-a-time";
import { useRequestKey } from "@/data/saves/use-request-key";
import { useLateRefusal } from "@/features/frame/use-late-refusal";
import type { ReferralPick } from "@/features/members/referral/referral-rules";
import { defaultMemberCreateBranch, type MemberCreateDraft, type MemberCreateErrors, validateMemberCreateDraft } from "./create-rules";
import { saveNewMember } from "./save-new-member";

export type TypedField = Exclude<keyof MemberCreateDraft, "homeBranchId">;

type NewMemberProps = { accountId: string; businessId: string; branches: readonly { id: string }[] };

type Problem = { fields: MemberCreateErrors; form: string };

const NO_PROBLEM: Problem = { fields: {}, form: "" };

export const NOT_ADDED = "Could not add this member";

/** The new member's draft and its one save. What was typed stays until the member is saved, on the server or on this phone. */
export function useNewMember({ accountId, businessId, branches }: NewMemberProps) {
  const router = useRouter();
  const [typed, setTyped] = useState<Record<TypedField, string>>({ displayName: "", memberNumber: "", phone: "", email: "" });
  /** Null until something was tapped, the empty text for no home branch. */
  const [chosenBranchId, chooseBranch] = useState<string | null>(null);
  const [referrer, setReferrer] = useState<ReferralPick | null>(null);
  const [problem, setProblem] = useState(NO_PROBLEM);
  const { busy, run: save } = useOneAtATime();
  /** Never settled: the server may have the member although this phone could not keep the save. */
  const { keyFor } = useRequestKey("addMember");
  const [savedId, setSavedId] = useState<string | null>(null);
  const tellWhoLeft = useLateRefusal(NOT_ADDED);

  // Somebody who meanwhile went to another tab is not called back; the filled form must not wait there for a second save.
  useFocusEffect(
    useCallback(() => {
      if (savedId) router.replace({ pathname: "/staff/live/members/[memberId]", params: { businessId, memberId: savedId } });
    }, [savedId, businessId, router]),
  );

  const send = async () => {
    const draft = validateMemberCreateDraft({ ...typed, homeBranchId: chosenBranchId ?? defaultMemberCreateBranch(branches) });
    if (draft.kind === "invalid") return setProblem({ fields: draft.errors, form: "" });
    setProblem(NO_PROBLEM);
    const outcome = await saveNewMember({ accountId, businessId, key: keyFor(draft.input), input: draft.input, referrerId: referrer?.id ?? null });
    if (outcome.kind === "saved") return setSavedId(outcome.memberId);
    if (tellWhoLeft(`${draft.input.displayName}: ${outcome.message}`)) return;
    setProblem(outcome.kind === "field" ? { fields: { [outcome.field]: outcome.message }, form: "" } : { fields: {}, form: outcome.message });
  };

  return {
    typed,
    type: (field: TypedField, text: string) => setTyped((previous) => ({ ...previous, [field]: text })),
    chosenBranchId,
    chooseBranch,
    referrer,
    setReferrer,
    problem,
    busy: busy || savedId !== null,
    save: () => save(send),
  };
}
