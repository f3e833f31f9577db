import type { ReactNode } from "react";
import { useKnownStaffSession } from "@/auth/use-staff-session";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { RouteScopeGuard } from "./route-scope-guard";
import { SignedInOnly } from "./signed-in-only";
import { TextPanel } from "./text-panel";
import { useScopeAccess } from "./use-gym-access";

/** What a desk screen says where it cannot open yet. */
export type DeskGateCopy = {
  signedOut: string;
  /** The title over `noCopy`. */
  unavailableTitle: string;
  noCopy: string;
  denied: string;
};

type DeskGateProps = {
  /** Null when the screen has no gym (or lacks what else its link must name). */
  businessId: string | null;
  copy: DeskGateCopy;
  /** Stands there for somebody signed in when there is no gym. */
  withoutGym: ReactNode;
  /** The way out until the content is there, which brings its own. */
  wayOut?: ReactNode;
  /** `online` is false when this phone's copy of the gym stands in for the server's answer. */
  children: (access: { businessId: string; accountId: string; online: boolean }) => ReactNode;
};

/**
 * Session, gym and the right to work in it; then the content. It neither starts a sync nor changes the gym that is kept in step.
 * Where somebody was signed in a moment ago, session and right are asked for side by side.
 */
export function DeskGate({ businessId, copy, withoutGym, wayOut, children }: DeskGateProps) {
  const session = useKnownStaffSession();
  const { status } = session.state;
  if (businessId && (status === "signed-in" || status === "signed-in-offline")) {
    return (
      <GymAccess businessId={businessId} isConfirmed={session.isConfirmed} copy={copy} wayOut={wayOut}>
        {children}
      </GymAccess>
    );
  }
  return (
    <>
      <SignedInOnly session={session} signedOut={copy.signedOut}>
        {withoutGym}
      </SignedInOnly>
      {wayOut}
    </>
  );
}

type GymAccessProps = { businessId: string; isConfirmed: boolean } & Pick<DeskGateProps, "copy" | "wayOut" | "children">;

function GymAccess({ businessId, isConfirmed, copy, wayOut, children }: GymAccessProps) {
  const access = useScopeAccess(businessId);
  if (access.status === "loading" || !isConfirmed) return <LoadingBlock what="gym access" />;
  if (access.status !== "ready") {
    return (
      <>
        {access.status === "failed" ? (
          <TextPanel title={copy.unavailableTitle} text={copy.noCopy} />
        ) : (
          <TextPanel title="Gym access changed" text={copy.denied} />
        )}
        {wayOut}
      </>
    );
  }
  const { accountId, online } = access;
  return (
    <RouteScopeGuard key={`${accountId}:${businessId}`} accountId={accountId} businessId={businessId}>
      {children({ businessId, accountId, online })}
    </RouteScopeGuard>
  );
}
