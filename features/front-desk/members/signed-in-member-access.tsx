/*
 * Stands before the member list: asks useGymAccess about the gym and draws the list, a loading
 * block or a panel that says why there is none. access is null until an answer comes, and then its
 * status decides. The "open" answer carries the account, role and network state that the list
 * needs, and checkAgain serves as the retry after a failure.
 */
import type { ReactNode } from "react";
import { BackHome } from "@/features/frame/back-home";
import { RouteScopeGuard } from "@/features/frame/route-scope-guard";
import { TextPanel } from "@/features/frame/text-panel";
import { useGymAccess } from "@/features/frame/use-gym-access";
import { MemberFailurePanel } from "@/features/members/record/member-failure-panel";
import { ActionButton } from "@/ui/blocks/action-button";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { MemberResults, type MemberResultsProps, NO_OFFLINE_COPY } from "./member-results";

type SignedInMemberAccessProps = Pick<MemberResultsProps, "businessId" | "routeSegment" | "early">;

/** Opens the list once it is known that this account may see the gym, and from where. The answer holds while the list stands. */
export function SignedInMemberAccess({ businessId, ...opening }: SignedInMemberAccessProps) {
  const { access, checkAgain } = useGymAccess(businessId);
  if (access?.status === "open") {
    const { accountId, online, role } = access;
    // opening is what remains of the props, routeSegment and early, and goes on to the list
    // unchanged.
    return <MemberBrowser businessId={businessId} accountId={accountId} online={online} role={role} {...opening} />;
  }
  // At most one of these is drawn, as each asks for a different value of access.
  return (
    <>
      {access === null ? <LoadingBlock what="gym access" /> : null}
      {access?.status === "not-a-member" ? (
        <TextPanel
          title="Gym access changed"
          text="This account no longer has access to the selected gym. Return to the live home to choose a gym you belong to."
        >
          <BackHome />
        </TextPanel>
      ) : null}
      {access?.status === "failed" ? <ClosedList kind={access.kind} onRetry={checkAgain} /> : null}
    </>
  );
}

/**
 * kind is taken from the panel's own props, so the two cannot drift apart.
 */
type ClosedListProps = { kind: Parameters<typeof MemberFailurePanel>[0]["kind"]; onRetry: () => void };

function ClosedList({ kind, onRetry }: ClosedListProps): ReactNode {
  // Only "unavailable" gets the text about the offline copy, with a retry before the way home; the
  // other kinds share the panel that leads to sign-in.
  if (kind !== "unavailable") return <MemberFailurePanel mainAction="sign-in" kind={kind} title="Member list unavailable" onRetry={onRetry} />;
  return (
    <TextPanel title="No offline copy" text={NO_OFFLINE_COPY}>
      <ActionButton label="Try again" onPress={onRetry} />
      <BackHome variant="quiet" />
    </TextPanel>
  );
}

/** Another account or gym starts afresh, with nothing of the earlier list. */
export function MemberBrowser(props: MemberResultsProps) {
  const { accountId, businessId } = props;
  // The key joins both ids, so a change of either mounts the guard and the list anew. Without it
  // React would keep their state across the change.
  return (
    <RouteScopeGuard key={`${accountId}:${businessId}`} accountId={accountId} businessId={businessId}>
      <MemberResults key={businessId} {...props} />
    </RouteScopeGuard>
  );
}
