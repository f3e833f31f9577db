/*
 * Draws the pass button, labelled by the passes the member has and disabled while a change runs;
 * useMemberPass does the work, and its message shows below.
 */
import { ActionButton } from "@/ui/blocks/action-button";
import { StatusLine } from "@/ui/blocks/status-line";
import { passButtonLabel } from "./pass-requests";
import { type MemberPassFacts, useMemberPass } from "./use-member-pass";

export function MemberPassActions(facts: MemberPassFacts) {
  const { busy, status, change } = useMemberPass(facts);
  return (
    <>
      <ActionButton label={busy ? "Working…" : passButtonLabel(facts.passes)} variant="quiet" disabled={busy} onPress={change} />
      <StatusLine tone="danger" message={status?.message} />
    </>
  );
}
