import { gymApi } from "@/api/gym-api";
import { tellSaved } from "@/data/saves/tell-saved";
import { useOneAtATime } from "@/data/saves/use-one-at-a-time";
import { ambiguousSaveCopy, classifyWriteFailure } from "@/data/saves/write-attempts";
import { useSaveWord } from "@/features/members/use-save-word";
import { confirmDialog } from "@/platform/page/confirm-dialog";

type ArchivingFacts = { businessId: string; memberId: string; status: "active" | "archived" };

/** Takes the member off the roster or back onto it, after a question. It needs the server; doing it twice changes nothing. */
export function useArchiving({ businessId, memberId, status }: ArchivingFacts) {
  const { busy, run: save } = useOneAtATime();
  const { word: error, say, sayUnclear } = useSaveWord(status);
  const isActive = status === "active";
  const change = () =>
    save(async () => {
      if (!(await confirmDialog(isActive ? ARCHIVE : RESTORE))) return;
      say("");
      try {
        const { members } = gymApi(businessId);
        await (isActive ? members.archive({ memberId }) : members.restore({ memberId }));
      } catch (failure) {
        if (classifyWriteFailure(failure) === "ambiguous") return sayUnclear(ambiguousSaveCopy);
        return say(isActive ? "The member was not archived. Try again." : "The member was not restored. Try again.");
      }
      // The way back may stand there before all has been read again, and must not be deaf until then.
      void tellSaved();
    });
  return { busy, error, change };
}

const ARCHIVE = {
  title: "Archive this member?",
  message: "The record and its history stay. They leave the active roster until restored.",
  cancelLabel: "Cancel",
  confirmLabel: "Archive",
  destructive: true,
};

const RESTORE = { title: "Restore this member?", message: "The member returns to the active roster.", cancelLabel: "Cancel", confirmLabel: "Restore" };
