import { useState } from "react";
import { gymApi } from "@/api/gym-api";
import { useOneAtATime } from "@/data/saves/use-one-at-a-time";
import { confirmDialog } from "@/platform/page/confirm-dialog";
import { useLatest } from "@/ui/loading/latest";
import { invitationFailureMessage, mapInvitationFailure } from "./invitation-rules";

type Invitation = { businessId: string; memberId: string; address: string; canSend: boolean };

/** Each sending is a new invitation, whose link replaces the earlier one. */
export function useMemberInvitation(invitation: Invitation) {
  const [sending, setSending] = useState(false);
  const { run: save } = useOneAtATime();
  const [result, setResult] = useState("");
  const latest = useLatest(invitation);
  const send = async () => {
    setSending(true);
    setResult("");
    const { businessId, memberId } = latest.current;
    try {
      await gymApi(businessId).members.sendInvitation({ memberId });
      setResult("Invitation sent. Any earlier invitation link has been replaced.");
    } catch (error) {
      setResult(invitationFailureMessage(mapInvitationFailure(error)));
    }
    setSending(false);
  };
  const ask = () =>
    save(async () => {
      const confirmed = await confirmDialog({
        title: "Send invitation to the member app?",
        message: `An invitation link will be sent to ${invitation.address}. Sending again replaces the previous link.`,
        cancelLabel: "Cancel",
        confirmLabel: "Send invitation",
      });
      // Much may have changed while the question stood.
      if (confirmed && latest.current.canSend) await send();
    });
  return { sending, result, ask };
}
