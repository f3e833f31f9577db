/*
 * Decides what the first tab shows from the status that useHomeGym reports. A live account leads
 * to the selected gym among its memberships, a saved gym to the same desk drawn for the phone's
 * copy, and a failure to an explanation with a retry. Both the live and the saved way end in
 * BusinessSummary, but the overview section is added for a live gym alone.
 */
import { useRouter } from "expo-router";
import type { ApiFailureKind } from "@/api/api-outcome";
import type { Membership } from "@/auth/read-account";
import { useScreenBusinessId } from "@/auth/selected-gym";
import { NoMembershipPanel } from "@/features/frame/no-membership-panel";
import { SignInButton } from "@/features/frame/sign-in-button";
import { TextPanel } from "@/features/frame/text-panel";
import { OverviewSection } from "@/features/home/overview/overview-section";
import { useOnlyGym } from "@/features/shell/use-only-gym";
import { ActionButton } from "@/ui/blocks/action-button";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { BusinessSummary } from "./business-summary";
import { useHomeGym } from "./use-home-gym";

/** The chosen gym as the server knows it; without an answer, the gym that this phone holds a copy of. */
export function SignedInHome() {
  const { home, reload } = useHomeGym();
  switch (home.status) {
    case "loading":
      return <LoadingBlock what={home.what} />;
    case "live":
      return <LiveGym accountId={home.account.account.id} memberships={home.account.memberships} />;
    // A saved gym carries no role, so "staff" is passed, and an owner too sees the staff chip and
    // tiles here. The panel above appears when a server problem led to the copy; for other kinds
    // the desk stands alone.
    case "saved": {
      const { businessId, name, accountId } = home.gym;
      return (
        <>
          {home.kind === "server" ? <TextPanel title="Server problem" text={SERVER_WITH_COPY} /> : null}
          <BusinessSummary key={businessId} businessId={businessId} businessName={name} staffRole="staff" accountId={accountId} />
        </>
      );
    }
    // The failure itself comes first. The second panel is added where a copy would have helped,
    // and its text has two forms: any kind but "server" takes the "unavailable" one.
    case "failed":
      return (
        <>
          <AccessFailure kind={home.kind} onRetry={reload} />
          {home.copyHelps ? (
            <TextPanel title="No offline copy" text={NO_COPY[home.kind === "server" ? "server" : "unavailable"]}>
              <ActionButton label="Try again" onPress={reload} />
            </TextPanel>
          ) : null}
        </>
      );
  }
}

/**
 * Picks the selected gym out of the account's memberships. The hooks stand before the early
 * returns because React needs them called in the same order on each render.
 */
function LiveGym({ accountId, memberships }: { accountId: string; memberships: readonly Membership[] }) {
  const router = useRouter();
  const selectedId = useScreenBusinessId(null);
  // The tab bar could not ask when the application started without a network.
  useOnlyGym(memberships);
  if (memberships.length === 0) return <NoMembershipPanel text={NO_MEMBERSHIP} />;
  // A selected id that is not among the memberships finds nothing and ends at the same panel as no
  // selection, so a gym the account does not belong to is not opened.
  const chosen = memberships.find((membership) => membership.business_id === selectedId);
  if (!chosen) {
    return (
      <TextPanel title="No gym selected" text="Pick the gym you are working in from More. Nothing loads here until a gym is chosen.">
        <ActionButton label="Choose a gym in More" onPress={() => router.push("/staff/live/(tabs)/more")} />
      </TextPanel>
    );
  }
  // The key mounts a fresh desk when the gym changes. Without it the branch picked in the former
  // gym and the summary shared there would carry over to the next one.
  return (
    <BusinessSummary key={chosen.business_id} businessId={chosen.business_id} businessName={chosen.business_name} staffRole={chosen.role} accountId={accountId}>
      <OverviewSection businessId={chosen.business_id} businessName={chosen.business_name} role={chosen.role} />
    </BusinessSummary>
  );
}

/**
 * Offers a retry for every kind, and signing in again just for the two that concern the session or
 * the access, where a retry alone may not help.
 */
function AccessFailure({ kind, onRetry }: { kind: ApiFailureKind; onRetry: () => void }) {
  const { title, text } = ACCESS_FAILURES[kind];
  return (
    <TextPanel title={title} text={text}>
      <ActionButton label="Try again" onPress={onRetry} />
      {kind === "unauthorized" || kind === "forbidden" ? <SignInButton variant="quiet" /> : null}
    </TextPanel>
  );
}

/**
 * The Record type makes the compiler ask for a text when a new failure kind is added. Standing
 * below its user does no harm, since it is read on render, after the module has loaded.
 */
const ACCESS_FAILURES: Record<ApiFailureKind, { title: string; text: string }> = {
  unauthorized: { title: "Session expired", text: "Your staff session has expired or was ended. Sign in again to continue." },
  forbidden: { title: "Access removed", text: "Your access to this gym was removed. Sign in again to load the gyms you still belong to." },
  server: { title: "Server problem", text: "The staff API reported a server problem. Try again once the server recovers." },
  unavailable: { title: "API unavailable", text: "Your gym access could not be loaded from this device." },
};

/**
 * Keyed by two kinds, not by all of ApiFailureKind, so the caller has to narrow the kind before
 * looking a text up.
 */
const NO_COPY = {
  unavailable: "This phone is offline and holds no saved copy to show yet. Sync once online, then this screen opens from the saved copy.",
  server: "The staff API reported a server problem and this phone holds no saved copy to show yet. Try again once the server recovers.",
};

const SERVER_WITH_COPY =
  "The staff API reported a server problem, so this screen shows the saved copy from this phone. New saves queue on the member screens and send when the server recovers.";

const NO_MEMBERSHIP = "This account has no gym membership yet. A gym owner or manager has to invite it before any summary can load.";
