import { useLocalSearchParams } from "expo-router";
import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import type { Membership } from "@/auth/read-account";
import type { StaffRole } from "@/features/frame/role-rights";
import { RouteScopeGuard } from "@/features/frame/route-scope-guard";
import { SignInButton } from "@/features/frame/sign-in-button";
import { TabFrame } from "@/features/frame/tab-frame";
import { TextPanel } from "@/features/frame/text-panel";
import { useAccount } from "@/features/frame/use-account";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { NoAccessState, OfflineState, ServerState, SessionExpiredState } from "@/ui/blocks/state-panels";
import { spacingTokens } from "@/ui/theme/tokens";
import { GymSelector } from "./gym-selector";
import { useShellGym } from "./shell-gym";

export type OnlineTabContext = {
  businessId: string;
  businessName: string;
  role: StaffRole;
  accountId: string;
};

type OnlineTabShellProps = {
  title: string;
  intro: string;
  /** A list may hold one `Rows`, also behind its own gates. */
  kind?: "page" | "list";
  /** Draws the screen's content once account and gym are settled. */
  children: (context: OnlineTabContext) => ReactNode;
};

/** The frame of every screen that needs the network and works for one gym. */
export function OnlineTabShell({ title, intro, kind, children }: OnlineTabShellProps) {
  const { businessId } = useLocalSearchParams();
  const routeBusinessId = typeof businessId === "string" ? businessId : null;
  return (
    <TabFrame title={title} intro={intro} kind={kind} routeBusinessId={routeBusinessId} resolving={<LoadingBlock what="your staff session" />}>
      <SignedInBody title={title} routeBusinessId={routeBusinessId}>
        {children}
      </SignedInBody>
    </TabFrame>
  );
}

type SignedInBodyProps = {
  /** Of the screen, for the sentence about missing access. */
  title: string;
  routeBusinessId: string | null;
  children: (context: OnlineTabContext) => ReactNode;
};

/** Asks the server for the account and its gyms; the content follows once one of them is chosen. */
function SignedInBody({ title, routeBusinessId, children }: SignedInBodyProps) {
  const me = useAccount();
  if (me.status === "loading") return <LoadingBlock what="your gym access" />;
  const outcome = (me.status === "ready" ? me.data : null) ?? ({ ok: false, kind: "unavailable" } as const);
  if (outcome.ok) {
    const { account, memberships } = outcome.data;
    return (
      <GymBody accountId={account.id} memberships={memberships} routeBusinessId={routeBusinessId}>
        {children}
      </GymBody>
    );
  }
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

function GymBody({ accountId, memberships, routeBusinessId, children }: GymBodyProps) {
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
