import { use } from "react";
import { failed, sendUnkeyed } from "@/data/saves/send-attempt";
import { useToldSave } from "@/data/saves/use-told-save";
import type { MemberPassPage } from "@/features/members/record/member-record";
import { OpenRecord } from "@/features/members/record/open-record";
import { confirmDialog } from "@/platform/page/confirm-dialog";
import { useLatest } from "@/ui/loading/latest";
import { changePass, type PassRequest } from "./pass-requests";

export type MemberPassFacts = PassRequest & {
  /** Takes the token of a new pass, which the server tells once. False when nobody is there any more to see it. */
  onIssued: (token: string) => boolean;
};

/** Issues or revokes the member's pass. */
export function useMemberPass({ onIssued, ...request }: MemberPassFacts) {
  const { memberName, amend } = use(OpenRecord);
  const { assignmentId, passes } = request;
  const { active } = passes;
  const { busy, status, run, clear } = useToldSave({ title: "Member passes", about: memberName, facts: passes });

  const latest = useLatest(passes);
  const isOwnIssue = ({ action, actorAssignmentId }: MemberPassPage["events"][number]) => action === "issue" && actorAssignmentId === assignmentId;
  const failureCopy = (outcome: string) => () => `The pass ${outcome} ${active ? "revoked" : "issued"}. Refresh and try again.`;

  const send = async (mayBeSaved: boolean) => {
    let isTokenSeen = false;
    const outcome = await sendUnkeyed(
      async () => {
        const answer = await changePass(request);
        // A token that comes late may be that of a pass which has been revoked for the lack of it.
        const isOver = latest.current.events.findIndex(({ id }) => id === answer.event.id) > 0;
        isTokenSeen = answer.token !== null && !isOver && onIssued(answer.token);
        if (isTokenSeen) clear();
        return answer;
      },
      {
        saved: () => (active || isTokenSeen ? "" : TOKEN_LOST),
        // The try before it may be what it is refused for.
        refused: failureCopy(mayBeSaved ? "may have been" : "was not"),
        unclear: failureCopy("may have been"),
        // A colleague may have issued one meanwhile, whose token they have. A revoked pass is revoked, whoever did it.
        isThere: (newest: MemberPassPage) => (active ? newest.active?.passId !== active.passId : newest.events.filter(isOwnIssue).length),
        // Of a new pass the answer does not tell the id.
        amend: ({ event }) => {
          // A record that was read again meanwhile has it already.
          const isMissing = ({ events }: MemberPassPage) => !events.some(({ id }) => id === event.id);
          const revoked = (held: MemberPassPage) => (isMissing(held) ? { ...held, active: null, events: [event, ...held.events] } : held);
          if (active) amend((record) => ({ ...record, passes: record.passes && revoked(record.passes) }));
        },
      },
    );
    // Also somebody who has gone on to another member is told.
    return outcome.message === TOKEN_LOST ? failed(TOKEN_LOST) : outcome;
  };

  const change = async () => {
    if (!active || (await confirmDialog(REVOKE))) run(send, { subject: active ? "revoke" : "issue" });
  };
  return { busy, status, change };
}

const TOKEN_LOST = "The pass was issued, but its token did not arrive. Revoke it, then issue a new one.";

const REVOKE = {
  title: "Revoke this pass?",
  message: "Earlier copies stop working immediately.",
  cancelLabel: "Keep",
  confirmLabel: "Revoke",
  destructive: true,
};
