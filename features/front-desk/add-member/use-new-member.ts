import { useFocusEffect, useRouter } from "expo-router";
import { useCallback, useState } from "react";
import { isLocalOptimisticId } from "@/data/outbox/local-rows";
import { OFFLINE_SAVED_COPY } from "@/data/outbox/outbox";
import { useRequestKey } from "@/data/saves/use-request-key";
import { useSave } from "@/data/saves/use-save";
import type { ReferralPick } from "@/features/members/referral/referral-rules";
import { announce } from "@/platform/page/announce";
import { useTypedChoice } from "@/ui/forms/typed-choice";
import { defaultMemberCreateBranch, type MemberCreateDraft, type MemberCreateErrors, validateMemberCreateDraft } from "./create-rules";
import { saveNewMember } from "./save-new-member";

export type TypedField = Exclude<keyof MemberCreateDraft, "homeBranchId">;

type NewMemberProps = { accountId: string; businessId: string; branches: readonly { id: string }[] };

export const NOT_ADDED = "Could not add this member";
const REFERRER_WAITS = "Choose the referring member from the search, or leave it blank.";

/** The new member's draft and its one save. What was typed stays until the member is saved, on the server or on this phone. */
export function useNewMember({ accountId, businessId, branches }: NewMemberProps) {
  const router = useRouter();
  const [typed, setTyped] = useState<Record<TypedField, string>>({ displayName: "", memberNumber: "", phone: "", email: "" });
  /** Null until something was tapped, the empty text for no home branch. */
  const [chosenBranchId, chooseBranch] = useState<string | null>(null);
  const referrer = useTypedChoice<ReferralPick>();
  const [errors, setErrors] = useState<MemberCreateErrors>({});
  const { busy, problem, forgetProblem, save } = useSave({ title: NOT_ADDED });
  // Chosen or left blank since.
  if (problem === REFERRER_WAITS && !referrer.waits) forgetProblem();
  /** Never settled: the server may have the member although this phone could not keep the save. */
  const { keyFor } = useRequestKey("addMember");
  const [savedId, setSavedId] = useState<string | null>(null);

  // Somebody who meanwhile went to another tab is not called back; the filled form must not wait there for a second save.
  useFocusEffect(
    useCallback(() => {
      if (savedId) router.replace({ pathname: "/staff/live/members/[memberId]", params: { businessId, memberId: savedId, isNew: "1" } });
    }, [savedId, businessId, router]),
  );

  const send = async () => {
    // The only branch needs no choice, also when it is the last one left.
    const draft = validateMemberCreateDraft({ ...typed, homeBranchId: defaultMemberCreateBranch(branches) || (chosenBranchId ?? "") });
    setErrors(draft.kind === "invalid" ? draft.errors : {});
    if (draft.kind === "invalid") return null;
    if (referrer.waits) return REFERRER_WAITS;
    const { input } = draft;
    const outcome = await saveNewMember({ accountId, businessId, key: keyFor(input), input, referrerId: referrer.chosen?.id ?? null });
    if (outcome.kind === "saved") {
      announce(isLocalOptimisticId(outcome.memberId) ? OFFLINE_SAVED_COPY : "Member added.");
      setSavedId(outcome.memberId);
      return null;
    }
    if (outcome.kind === "field") setErrors({ [outcome.field]: outcome.message });
    // It has closed, and stands among the choices no longer.
    if (outcome.kind === "field" && outcome.field === "homeBranchId") chooseBranch(null);
    const { message, kind, mayBeSaved } = outcome;
    return { message, kind, mayBeSaved, typed: [input.memberNumber, input.phone, input.email].filter(Boolean).join("\n") };
  };

  return {
    typed,
    type: (field: TypedField, text: string) => setTyped((previous) => ({ ...previous, [field]: text })),
    chosenBranchId,
    chooseBranch,
    referrer,
    errors,
    /** What no field says. */
    problem: Object.keys(errors).length === 0 ? problem : "",
    busy: busy || savedId !== null,
    save: () => save(send, { about: typed.displayName.trim() }),
  };
}
