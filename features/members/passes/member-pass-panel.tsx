import { useState } from "react";
import { describeMemberPass } from "@/features/members/member-labels";
import type { MemberPanelContext, MemberPassPage } from "@/features/members/record/member-record";
import { useIsShown } from "@/platform/page/in-front";
import { Panel } from "@/ui/blocks/panel";
import { Pill } from "@/ui/blocks/status-chip";
import { WrapRow } from "@/ui/blocks/wrap-row";
import { Note } from "@/ui/text/note";
import type { StatusTone } from "@/ui/theme/theme";
import { MemberPassActions } from "./member-pass-actions";
import { PassTokenSheet } from "./pass-token-sheet";

/** The member's pass. The panel is missing while nobody can say which passes the member has. The token of a new one stays in view until it is closed: nobody can ask for it again. */
export function MemberPassPanel({ businessId, memberId, record }: MemberPanelContext) {
  const { member, passes, context } = record;
  // The server issues none for an archived member.
  const isChangeable = member.status === "active" || Boolean(passes?.active);
  const [token, setToken] = useState<string | null>(null);
  const isShown = useIsShown();
  const show = (issued: string) => {
    setToken(issued);
    return isShown.current;
  };
  return (
    <>
      {passes ? (
        <Panel title="Member passes">
          <PassState passes={passes} />
          {context && isChangeable ? (
            <MemberPassActions passes={passes} assignmentId={context.assignmentId} businessId={businessId} memberId={memberId} onIssued={show} />
          ) : null}
        </Panel>
      ) : null}
      <PassTokenSheet token={token} displayName={member.displayName} memberNumber={member.memberNumber} onClose={() => setToken(null)} />
    </>
  );
}

function PassState({ passes }: { passes: MemberPassPage }) {
  const { status, history } = describeMemberPass(passes);
  const tone: StatusTone = passes.active ? "success" : status.toLowerCase().includes("no pass") ? "neutral" : "pending";
  return (
    <WrapRow align="center">
      <Pill label={status} tone={tone} />
      <Note text={history} />
    </WrapRow>
  );
}
