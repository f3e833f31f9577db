import { TabFrame } from "@/features/frame/tab-frame";
import { useLiveText } from "@/ui/text/live-text";
import { ThemedText } from "@/ui/text/themed-text";
import { SignedInHome } from "./signed-in-home";

/** The first tab: the chosen gym's front desk and the day of one branch. A link's gym only counts for the bell. */
export function LiveStaffHomeScreen({ businessId }: { businessId?: string }) {
  return (
    <TabFrame
      title="Today"
      intro="Arrivals and figures for the gym you choose."
      routeBusinessId={typeof businessId === "string" ? businessId : null}
      resolving={<CheckingSession />}
    >
      <SignedInHome />
    </TabFrame>
  );
}

const CHECKING = "Checking your saved staff session…";

function CheckingSession() {
  useLiveText(CHECKING);
  return (
    <ThemedText kind="body" tone="muted" aria-live="polite">
      {CHECKING}
    </ThemedText>
  );
}
