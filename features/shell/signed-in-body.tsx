/*
 * Reads the account and decides what a screen shows: a loading block, a panel for the failure, or
 * the content for one gym. `SignedInBody` handles the outcome of the read and hands the
 * memberships to `GymBody`, which settles on a gym through `useShellGym`. The selector stands
 * above the content, and `children` is called only once a membership is found.
 */
import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { type Membership, readAccount } from "@/auth/read-account";
import { RouteScopeGuard } from "@/features/frame/route-scope-guard";
import { SignInButton } from "@/features/frame/sign-in-button";
import { TextPanel } from "@/features/frame/text-panel";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { NoAccessState, OfflineState, ServerState, SessionExpiredState } from "@/ui/blocks/state-panels";
import { useAsync } from "@/ui/loading/use-async";
import { spacingTokens } from "@/ui/theme/tokens";
import { GymSelector } from "./gym-selector";
import type { OnlineTabContext } from "./online-tab-shell";
import { useShellGym } from "./shell-gym";

type SignedInBodyProps = {
  /** Of the screen, for the sentence about missing access. */
  title: string;
  /**
   * Null when the link names no gym; the selected one is then used.
   */
  routeBusinessId: string | null;
  /**
   * A function rather than ready elements, so that the content is built only when gym, role and
   * account are known.
   */
  children: (context: OnlineTabContext) => ReactNode;
};

/** Asks the server for the account and its gyms; the content follows once one of them is chosen. */
export function SignedInBody({ title, routeBusinessId, children }: SignedInBodyProps) {
  const me = useAsync(readAccount, []);
  if (me.status === "loading") return <LoadingBlock what="your gym access" />;
  // A read that ended without a result is treated like an unreachable server, so it leads to the
  // panel with a retry. `as const` keeps `kind` a literal, which the switch below needs to narrow.
  const outcome = me.status === "ready" ? me.data : ({ ok: false, kind: "unavailable" } as const);
  if (outcome.ok) {
    const { account, memberships } = outcome.data;
    return (
      <GymBody accountId={account.id} memberships={memberships} routeBusinessId={routeBusinessId}>
        {children}
      </GymBody>
    );
  }
  // Only "unavailable" and "server" offer to read the account again.
  switch (outcome.kind) {
    case "unauthorized":
      return <SessionExpiredState />;
    case "forbidden":
      return <NoAccessState section={title} />;
    case "unavailable":
      return <OfflineState onRetry={me.reload} />;
    case "server":
      return <ServerState onRetry={me.reload} />;
  }
}

type GymBodyProps = Omit<SignedInBodyProps, "title"> & { accountId: string; memberships: readonly Membership[] };

/**
 * The guard's key joins account and gym, so going from gym "a" to "b" unmounts the old content
 * with its state instead of passing it new props.
 */
function GymBody({ accountId, memberships, routeBusinessId, children }: GymBodyProps) {
  // Called before the check of `accountId`, since a hook may not sit behind an early return.
  // Undefined means that no membership fits, and then the selector stands alone.
  const membership = useShellGym(memberships, routeBusinessId);
  const gyms = memberships.map(({ business_id, business_name }) => ({ id: business_id, name: business_name }));
  if (!accountId) {
    return (
      <TextPanel title="Session unavailable" text="Your staff session could not be confirmed on this device.">
        <SignInButton />
      </TextPanel>
    );
  }
  // The picker is the same one before and after the choice, so that it keeps the keyboard's focus.
  return (
    <View style={styles.body}>
      <GymSelector memberships={gyms} emptyCopy={NO_GYM_COPY} />
      {membership ? (
        <RouteScopeGuard key={`${accountId}:${membership.business_id}`} accountId={accountId} businessId={membership.business_id}>
          {children({ businessId: membership.business_id, businessName: membership.business_name, role: membership.role, accountId })}
        </RouteScopeGuard>
      ) : null}
    </View>
  );
}

const NO_GYM_COPY = "This account has no gym membership yet. A gym owner or manager has to invite it before any dashboard section can load.";

const styles = StyleSheet.create({ body: { gap: spacingTokens.md } });
