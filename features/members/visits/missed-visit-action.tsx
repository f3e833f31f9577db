import { useState } from "react";
import { missedVisitOf } from "@/features/attendance/missed-visit/keep-missed-visit";
import { MissedVisitForm } from "@/features/attendance/missed-visit/missed-visit-form";
import type { MemberPanelContext } from "@/features/members/record/member-record";
import { ActionButton } from "@/ui/blocks/action-button";
import { FullSheet } from "@/ui/sheets/full-sheet";
import { decideMissedVisitContext, type MissedVisitContext } from "./visit-offers";

/** Adds a visit that the desk missed, where the staff member may do so. */
export function MissedVisitAction({ accountId, businessId, memberId, record, online }: MemberPanelContext) {
  // What an open form began with stays: when the network goes, the record gives way to this phone's copy.
  const [opened, setOpened] = useState<MissedVisitContext | null>(null);
  // The form decides whether a back request may close it: a recording may be unconfirmed.
  const [closeRequests, setCloseRequests] = useState(0);
  const context = decideMissedVisitContext({ record, online });
  return (
    <>
      {context ? <ActionButton label="Record missed visit" variant="quiet" onPress={() => setOpened(context)} /> : null}
      {opened ? (
        <FullSheet title="Record missed visit" onClose={() => setCloseRequests((count) => count + 1)}>
          <MissedVisitForm
            accountId={accountId}
            businessId={businessId}
            memberId={memberId}
            memberName={record.member.displayName}
            branches={record.branches}
            context={opened}
            closeRequests={closeRequests}
            onClose={() => setOpened(null)}
            {...missedVisitOf({ accountId, businessId })}
          />
        </FullSheet>
      ) : null}
    </>
  );
}
