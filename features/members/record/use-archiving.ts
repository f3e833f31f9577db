import { useState } from "react";
import { gymApi } from "@/api/gym-api";
import { useSave } from "@/data/saves/use-save";
import { ambiguousSaveCopy, classifyWriteFailure } from "@/data/saves/write-attempts";
import { confirmDialog } from "@/platform/page/confirm-dialog";
import type { MemberPanelContext } from "./member-record";

type ArchivingFacts = Pick<MemberPanelContext, "businessId" | "memberId" | "onChanged"> & { isActive: boolean };

/** Takes the member off the roster or back onto it, after a question. It needs the server; doing it twice changes nothing. */
export function useArchiving({ businessId, memberId, isActive, onChanged }: ArchivingFacts) {
  const { busy, save } = useSave();
  const [error, setError] = useState("");
  const change = () =>
    save(async () => {
      if (!(await confirmDialog(isActive ? ARCHIVE : RESTORE))) return;
      setError("");
      try {
        const { members } = gymApi(businessId);
        await (isActive ? members.archive({ memberId }) : members.restore({ memberId }));
      } catch (failure) {
        if (classifyWriteFailure(failure) === "ambiguous") return setError(ambiguousSaveCopy);
        return setError(isActive ? "The member was not archived. Try again." : "The member was not restored. Try again.");
      }
      onChanged();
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
