import { useState } from "react";
import { readFailure } from "@/api/read-failure";
import { staffRest } from "@/api/staff-api";
import { sendUnkeyed } from "@/data/saves/send-attempt";
import { useToldSave } from "@/data/saves/use-told-save";
import { teamRoleLabel } from "@/features/team/model/permission-model";
import { type InvitableRole, type Invited, inviteFailureCopy, readInvited, safeInviteEmail } from "./invitation-rules";

export type InviteProps = {
  businessId: string;
  /** The sheet around the form stays open meanwhile. */
  onBusyChange: (busy: boolean) => void;
  onInvited: (text: string) => void;
};

/** Sends invitations, one at a time. A new one for the same address replaces the old one, so that sending again does no harm. */
export function useInvite({ businessId, onBusyChange, onInvited }: InviteProps) {
  const [typed, setTyped] = useState("");
  const { busy, status, run, say, clear } = useToldSave({ title: "Invite staff", facts: null, draft: typed, onBusyChange });
  const isInvited = status?.tone === "muted";

  function type(text: string): void {
    setTyped(text);
    if (!isInvited) clear();
  }

  function send(role: InvitableRole | null): void {
    const email = safeInviteEmail(typed);
    if (!email || !role) {
      say(email ? "Choose a role you can invite." : "Enter a valid email address.", "danger");
      return;
    }
    const work = () =>
      sendUnkeyed(() => invite(businessId, { email, role }), {
        saved: (answer) => {
          const invited = answer ?? { email, role };
          const text = `Invited ${invited.email} as ${teamRoleLabel(invited.role)}. The link is single-use.`;
          setTyped("");
          onInvited(text);
          return text;
        },
        refused: (error) => inviteFailureCopy(readFailure(error).status),
        unclear: () => inviteFailureCopy(null),
        isThere: () => false,
      });
    run(work, { about: typed.trim() });
  }

  return { busy, typed, type, error: isInvited ? "" : (status?.message ?? ""), success: isInvited ? status.message : null, send };
}

/** Who was invited by the server's own word. A refusal fails with its status, an answer that confirms nothing with none. */
async function invite(businessId: string, body: { email: string; role: InvitableRole }): Promise<Invited> {
  const request = { method: "POST", headers: { "content-type": "application/json" }, body: JSON.stringify(body) };
  const answer = await staffRest(`/api/v1/businesses/${encodeURIComponent(businessId)}/invitations`, request);
  const invited = answer.ok ? readInvited(await answer.json()) : null;
  if (!invited) throw { status: answer.ok ? undefined : answer.status };
  return invited;
}
