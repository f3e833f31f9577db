import { useState } from "react";
import { useSave } from "@/data/saves/use-save";
import { classifyWriteFailure } from "@/data/saves/write-attempts";
import { confirmDialog } from "@/platform/page/confirm-dialog";
import { changePass, type PassRequest } from "./pass-requests";
import { sharePassPdf } from "./share-pass-pdf";

type MemberPassFacts = PassRequest & { displayName: string; memberNumber: string; onChanged: () => void };

/** Issues or revokes the member's pass. The token of a new one lives here alone, until it is closed. */
export function useMemberPass({ displayName, memberNumber, onChanged, ...request }: MemberPassFacts) {
  const { busy, save } = useSave();
  const [token, setToken] = useState<string | null>(null);
  const [error, setError] = useState("");
  const isRevoke = Boolean(request.passes.active);

  const change = () =>
    save(async () => {
      if (isRevoke && !(await confirmDialog(REVOKE))) return;
      setError("");
      try {
        const answer = await changePass(request);
        if (answer.token) setToken(answer.token);
      } catch (failure) {
        const outcome = classifyWriteFailure(failure) === "ambiguous" ? "may have been" : "was not";
        return setError(`The pass ${outcome} ${isRevoke ? "revoked" : "issued"}. Refresh and try again.`);
      }
      onChanged();
    });
  const share = () =>
    save(async () => {
      if (!token) return;
      setError("");
      setError((await sharePassPdf({ token, displayName, memberNumber })) ?? "");
    });
  const forget = () => {
    setToken(null);
    setError("");
  };
  return { busy, token, error, change, share, forget };
}

const REVOKE = {
  title: "Revoke this pass?",
  message: "Earlier copies stop working immediately.",
  cancelLabel: "Keep",
  confirmLabel: "Revoke",
  destructive: true,
};
