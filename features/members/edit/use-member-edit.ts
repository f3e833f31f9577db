import { useState } from "react";
import { gymApi } from "@/api/gym-api";
import { asOneSave } from "@/api/saves";
import { tellSaved } from "@/data/saves/tell-saved";
import { useOneAtATime } from "@/data/saves/use-one-at-a-time";
import { ambiguousSaveCopy, classifyWriteFailure } from "@/data/saves/write-attempts";
import { useLateRefusal } from "@/features/frame/use-late-refusal";
import { useIsShown } from "@/platform/page/in-front";
import { draftOf, type EditedMember, type MemberDraft, memberChanges } from "./member-changes";

type MemberEditFacts = { businessId: string; member: EditedMember; mayMove: boolean; onClose: () => void };

/** What was not touched follows the record: a save must not bring back what somebody else has changed meanwhile. */
export function useMemberEdit({ businessId, member, mayMove, onClose }: MemberEditFacts) {
  const [typed, setTyped] = useState<Partial<MemberDraft>>({});
  const draft = { ...draftOf(member), ...typed };
  const [error, setError] = useState("");
  const { busy, run: save } = useOneAtATime();
  const isOpen = useIsShown();
  const tellWhoLeft = useLateRefusal("Edit member");
  // A save that outlives its sheet must not close the next one.
  const close = () => {
    if (isOpen.current) onClose();
  };
  const submit = () =>
    save(async () => {
      setError("");
      const { contact, homeBranchId } = memberChanges(member, draft, mayMove);
      let isContactSaved = false;
      try {
        await asOneSave(async (batch) => {
          const { members } = gymApi(businessId, batch);
          if (contact) await members.update({ memberId: member.id, ...contact });
          isContactSaved = contact !== null;
          if (homeBranchId) await members.changeHomeBranch({ memberId: member.id, homeBranchId });
        });
      } catch (failure) {
        const refused = isContactSaved
          ? "Contact details were saved, but the home branch was not changed."
          : "The changes were not saved. Check the fields and try again.";
        const message = classifyWriteFailure(failure) === "ambiguous" ? ambiguousSaveCopy : refused;
        tellWhoLeft(`${member.displayName}: ${message}`);
        return setError(message);
      }
      await tellSaved();
      close();
    });
  return { draft, change: (changed: Partial<MemberDraft>) => setTyped((held) => ({ ...held, ...changed })), busy, error, submit };
}
