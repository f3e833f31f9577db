import { use } from "react";
import { gymApi } from "@/api/gym-api";
import { noteShown } from "@/api/saves";
import { sendUnkeyed } from "@/data/saves/send-attempt";
import { useToldSave } from "@/data/saves/use-told-save";
import { OpenRecord } from "@/features/members/record/open-record";
import { confirmDialog } from "@/platform/page/confirm-dialog";
import { useLatest } from "@/ui/loading/latest";
import { invitationFailureMessage, mapInvitationFailure } from "./invitation-rules";

type Invitation = { businessId: string; memberId: string; address: string; canSend: boolean };

const failureCopy = (error: unknown) => invitationFailureMessage(mapInvitationFailure(error));

/** Each sending is a new invitation, whose link replaces the earlier one. */
export function useMemberInvitation(invitation: Invitation) {
  const { memberName } = use(OpenRecord);
  // Nothing in the record tells whether an invitation went out.
  const { busy, subject, status, run } = useToldSave({ title: "Member app invitation", about: memberName, facts: null });
  const latest = useLatest(invitation);
  const ask = async () => {
    const confirmed = await confirmDialog({
      title: "Send invitation to the member app?",
      message: `An invitation link will be sent to ${invitation.address}. Sending again replaces the previous link.`,
      cancelLabel: "Cancel",
      confirmLabel: "Send invitation",
    });
    // Much may have changed while the question stood.
    const { businessId, memberId, address, canSend } = latest.current;
    if (!confirmed || !canSend) return;
    run(
      () =>
        sendUnkeyed(async () => gymApi(businessId).members.sendInvitation({ memberId }), {
          saved: () => "Invitation sent. Any earlier invitation link has been replaced.",
          refused: failureCopy,
          unclear: failureCopy,
          isThere: () => false,
          amend: noteShown,
        }),
      { subject: address },
    );
  };
  // An address that was corrected since has got nothing.
  return { sending: busy, status: subject === invitation.address ? status : null, ask };
}
