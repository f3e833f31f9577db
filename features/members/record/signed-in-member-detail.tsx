import { useRouter } from "expo-router";
import { useState } from "react";
import { knownAccount } from "@/auth/read-account";
import type { StaffRole } from "@/features/frame/role-rights";
import { RouteScopeGuard } from "@/features/frame/route-scope-guard";
import { TextPanel } from "@/features/frame/text-panel";
import { useGymAccess } from "@/features/frame/use-gym-access";
import { LiveSyncHeader } from "@/features/shell/sync/live-sync-header";
import { useStaffSync } from "@/features/shell/sync/staff-sync";
import { ActionButton } from "@/ui/blocks/action-button";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { MemberDetails } from "./member-details";
import { MemberFailurePanel } from "./member-failure-panel";
import { type ServerRecord, useServerRecord } from "./use-server-record";

type SignedInMemberDetailProps = { businessId: string; memberId: string };

export function SignedInMemberDetail({ businessId, memberId: linkedId }: SignedInMemberDetailProps) {
  const router = useRouter();
  const { memberId, ...link } = useLinkedMember(linkedId);
  const { access, checkAgain } = useGymAccess(businessId);
  // Whom the last answer named a member of this gym asks for the record beside the access, and sees it after that.
  const server = useServerRecord({ businessId, memberId, mayAsk: access ? access.status === "open" : isKnownMemberOf(businessId) });
  if (!access) return <LoadingBlock what="gym access" />;
  switch (access.status) {
    case "not-a-member":
      return (
        <TextPanel title="Gym access changed" text="This account no longer has access to the selected gym. No member data was requested.">
          <ActionButton label="Return to live staff home" onPress={() => router.dismissTo("/staff/live")} />
        </TextPanel>
      );
    case "failed":
      return <MemberFailurePanel mainAction="retry" kind={access.kind} title="Member unavailable" onRetry={checkAgain} />;
  }
  const { accountId, online, role } = access;
  return (
    <RouteScopeGuard key={`${accountId}:${businessId}`} accountId={accountId} businessId={businessId}>
      <SignedInMemberDetailBody accountId={accountId} businessId={businessId} memberId={memberId} online={online} role={role} server={server} {...link} />
    </RouteScopeGuard>
  );
}

/** Whoever was added on this phone gets the server's id once they are sent. They stay the same member: something may be typed for them. */
function useLinkedMember(linkedId: string) {
  const [last, setLast] = useState({ firstId: linkedId, memberId: linkedId });
  const isLast = linkedId === last.firstId || linkedId === last.memberId;
  const { firstId, memberId } = isLast ? last : { firstId: linkedId, memberId: linkedId };
  return { firstId, memberId, onSent: (sentAs: string) => setLast({ firstId, memberId: sentAs }) };
}

function isKnownMemberOf(businessId: string): boolean {
  return knownAccount()?.memberships.some(({ business_id }) => business_id === businessId) ?? false;
}

type BodyProps = SignedInMemberDetailProps & {
  accountId: string;
  online: boolean;
  role: StaffRole | null;
  server: ServerRecord;
  /** The one with which the record was opened. */
  firstId: string;
  /** Hears the id that the server gave a member who had waited on this phone. */
  onSent: (sentAs: string) => void;
};

function SignedInMemberDetailBody({ accountId, businessId, firstId, ...record }: BodyProps) {
  const sync = useStaffSync(accountId, businessId);
  return (
    <>
      <LiveSyncHeader accountId={accountId} businessId={businessId} sync={sync} />
      <MemberDetails key={firstId} accountId={accountId} businessId={businessId} sync={sync} {...record} />
    </>
  );
}
