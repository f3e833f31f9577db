import { useState } from "react";
import { readFailure } from "@/api/read-failure";
import { staffRest } from "@/api/staff-api";
import { type SaveProblem, useSave } from "@/data/saves/use-save";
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
  const { busy, problem, forgetProblem, save } = useSave({ title: "Invite staff" });
  const [typed, setTyped] = useState("");
  const [success, setSuccess] = useState<string | null>(null);

  function type(text: string): void {
    setTyped(text);
    forgetProblem();
  }

  function send(role: InvitableRole | null): void {
    const work = async () => {
      const email = safeInviteEmail(typed);
      if (!email) return "Enter a valid email address.";
      if (!role) return "Choose a role you can invite.";
      onBusyChange(true);
      const outcome = await invite(businessId, { email, role });
      onBusyChange(false);
      if ("message" in outcome) return outcome;
      const text = `Invited ${outcome.email} as ${teamRoleLabel(outcome.role)}. The link is single-use.`;
      setSuccess(text);
      setTyped("");
      onInvited(text);
      return null;
    };
    save(work, { about: typed.trim() });
  }

  return { busy, typed, type, error: problem, success, send };
}

/** Who was invited by the server's own word, or why nobody was. */
async function invite(businessId: string, body: { email: string; role: InvitableRole }): Promise<Invited | Exclude<SaveProblem, string>> {
  const path = `/api/v1/businesses/${encodeURIComponent(businessId)}/invitations`;
  const request = { method: "POST", headers: { "content-type": "application/json" }, body: JSON.stringify(body) };
  try {
    const answer = await withTimeout(staffRest(path, request));
    if (!answer.ok) return { message: inviteFailureCopy(answer.status), kind: readFailure(answer).kind };
    return readInvited(await answer.json()) ?? { message: inviteFailureCopy(null) };
  } catch {
    return { message: inviteFailureCopy(null) };
  }
}
