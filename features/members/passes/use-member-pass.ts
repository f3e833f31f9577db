import { useState } from "react";
import { useSave } from "@/data/saves/use-save";
import { classifyWriteFailure } from "@/data/saves/write-attempts";
import { confirmDialog } from "@/platform/page/confirm-dialog";
import { changePass, type PassRequest } from "./pass-requests";

export type MemberPassFacts = PassRequest & {
  /** Takes the token of a new pass, which the server tells once. */
  onIssued: (token: string) => void;
  onChanged: () => void;
};

/** Issues or revokes the member's pass. */
export function useMemberPass({ onIssued, onChanged, ...request }: MemberPassFacts) {
  const { busy, save } = useSave();
  const [error, setError] = useState("");
  const isRevoke = Boolean(request.passes.active);

  const change = () =>
    save(async () => {
      if (isRevoke && !(await confirmDialog(REVOKE))) return;
      setError("");
      try {
        const answer = await changePass(request);
        if (answer.token) onIssued(answer.token);
      } catch (failure) {
        const outcome = classifyWriteFailure(failure) === "ambiguous" ? "may have been" : "was not";
        return setError(`The pass ${outcome} ${isRevoke ? "revoked" : "issued"}. Refresh and try again.`);
      }
      onChanged();
    });
  return { busy, error, change };
}

const REVOKE = {
  title: "Revoke this pass?",
  message: "Earlier copies stop working immediately.",
  cancelLabel: "Keep",
  confirmLabel: "Revoke",
  destructive: true,
};
