/*
 * Holds the edits to a member and saves them. Typed fields are laid over the current record to
 * make the draft; on submit, the differences go to the server as up to two calls, contact details
 * first and then the home branch. The outcome comes back as the busy flag and status, and a
 * successful save closes the sheet if it is still shown.
 */
import { use, useState } from "react";
import { gymApi } from "@/api/gym-api";
import { asOneSave } from "@/api/saves";
import { hasValues } from "@/data/saves/has-values";
import { sendUnkeyed } from "@/data/saves/send-attempt";
import { useToldSave } from "@/data/saves/use-told-save";
import { notSentYet } from "@/features/members/record/not-sent-yet";
import { OpenRecord } from "@/features/members/record/open-record";
import { useIsShown } from "@/platform/page/in-front";
import { draftOf, type EditedMember, type MemberDraft, memberChanges } from "./member-changes";

type MemberEditFacts = { businessId: string; member: EditedMember; mayMove: boolean; onClose: () => void };

/** What was not touched follows the record: a save must not bring back what somebody else has changed meanwhile. */
export function useMemberEdit({ businessId, member, mayMove, onClose }: MemberEditFacts) {
  const { amend } = use(OpenRecord);
  const [typed, setTyped] = useState<Partial<MemberDraft>>({});
  // With just the phone typed, a newer email in `member` shows through, equals the saved one and
  // is not sent.
  const draft = { ...draftOf(member), ...typed };
  // The name may be another one before the branch is refused.
  const [about] = useState(member.displayName);
  const isOpen = useIsShown();
  const { busy, status, run } = useToldSave({
    title: "Edit member",
    about,
    facts: member,
    draft: typed,
    // A save that outlives its sheet must not close the next one.
    onSaved: () => isOpen.current && onClose(),
  });
  const submit = () => {
    const { contact, homeBranchId } = memberChanges(member, draft, mayMove);
    // Nothing differs, so the sheet closes without a call.
    if (!contact && !homeBranchId) return onClose();
    // Cleared fields are null and drop out, so this holds the new values alone, one to a line.
    const typed = contact ? Object.values(contact).filter(Boolean).join("\n") : "";
    // Set once the contact call has succeeded, so that a refusal of the branch call after it can
    // say which half was saved.
    let isContactSaved = false;
    const send = () =>
      asOneSave(async (batch) => {
        const { members } = gymApi(businessId, batch);
        const answer = contact && (await members.update({ memberId: member.id, ...contact }));
        isContactSaved = contact !== null;
        return homeBranchId ? members.changeHomeBranch({ memberId: member.id, homeBranchId }) : answer;
      });
    // When `notSentYet` returns something for this id, that is the result and `send` is not run.
    run(
      async () =>
        notSentYet(member.id) ??
        sendUnkeyed(send, {
          saved: () => "",
          refused: () =>
            isContactSaved ? "Contact details were saved, but the home branch was not changed." : "The changes were not saved. Check the fields and try again.",
          isThere: (newest: EditedMember) => hasValues(newest, { ...contact, ...(homeBranchId && { homeBranchId }) }),
          amend: (answer) => answer && amend((record) => ({ ...record, member: answer })),
        }),
      { typed },
    );
  };
  // Merges into the latest held value, so two changes in quick succession both survive.
  return { draft, change: (changed: Partial<MemberDraft>) => setTyped((held) => ({ ...held, ...changed })), busy, status, submit };
}
