import { useState } from "react";
import { staffRest } from "@/api/staff-api";
import { useOneAtATime } from "@/data/saves/use-one-at-a-time";
import { withTimeout } from "@/data/saves/write-attempts";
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
  const { busy, run: save } = useOneAtATime();
  const [typed, setTyped] = useState("");
  const [error, setError] = useState<string | null>(null);
  const [success, setSuccess] = useState<string | null>(null);

  function type(text: string): void {
    setTyped(text);
    setError(null);
  }

  function send(role: InvitableRole | null): void {
    save(async () => {
      const email = safeInviteEmail(typed);
      if (!email || !role) {
        setError(email ? "Choose a role you can invite." : "Enter a valid email address.");
        return;
      }
      onBusyChange(true);
      setError(null);
      const outcome = await invite(businessId, { email, role });
      if (typeof outcome === "string") setError(outcome);
      else {
        const text = `Invited ${outcome.email} as ${teamRoleLabel(outcome.role)}. The link is single-use.`;
        setSuccess(text);
        setTyped("");
        onInvited(text);
      }
      onBusyChange(false);
    });
  }

  return { busy, typed, type, error, success, send };
}

/** Who was invited by the server's own word, or the sentence of a failure. */
async function invite(businessId: string, body: { email: string; role: InvitableRole }): Promise<Invited | string> {
  const path = `/api/v1/businesses/${encodeURIComponent(businessId)}/invitations`;
  const request = { method: "POST", headers: { "content-type": "application/json" }, body: JSON.stringify(body) };
  try {
    const answer = await withTimeout(staffRest(path, request));
    if (!answer.ok) return inviteFailureCopy(answer.status);
    return readInvited(await answer.json()) ?? inviteFailureCopy(null);
  } catch {
    return inviteFailureCopy(null);
  }
}
