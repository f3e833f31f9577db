import { whenRead } from "@/api/saves";
import { useOneAtATime } from "@/data/saves/use-one-at-a-time";
import { classifyWriteFailure } from "@/data/saves/write-attempts";
import { useSaveWord } from "@/features/members/use-save-word";
import { confirmDialog } from "@/platform/page/confirm-dialog";
import { changePass, type PassRequest } from "./pass-requests";

export type MemberPassFacts = PassRequest & {
  /** Takes the token of a new pass, which the server tells once. */
  onIssued: (token: string) => void;
};

/** Issues or revokes the member's pass. */
export function useMemberPass({ onIssued, ...request }: MemberPassFacts) {
  const { busy, run: save } = useOneAtATime();
  const { word: error, say, sayUnclear } = useSaveWord(request.passes.events[0]?.id ?? "");
  const isRevoke = Boolean(request.passes.active);

  const change = () =>
    save(async () => {
      if (isRevoke && !(await confirmDialog(REVOKE))) return;
      say("");
      try {
        const answer = await changePass(request);
        if (answer.token) onIssued(answer.token);
      } catch (failure) {
        const failed = (outcome: string) => `The pass ${outcome} ${isRevoke ? "revoked" : "issued"}. Refresh and try again.`;
        if (classifyWriteFailure(failure) === "ambiguous") return sayUnclear(failed("may have been"), isRevoke ? "" : TOKEN_LOST);
        return say(failed("was not"));
      }
      await whenRead();
    });
  return { busy, error, change };
}

const TOKEN_LOST = "The pass was issued, but its token did not arrive. Revoke it, then issue a new one.";

const REVOKE = {
  title: "Revoke this pass?",
  message: "Earlier copies stop working immediately.",
  cancelLabel: "Keep",
  confirmLabel: "Revoke",
  destructive: true,
};
