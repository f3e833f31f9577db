import { TabFrame } from "@/features/frame/tab-frame";
import { StatusLine } from "@/ui/blocks/status-line";
import { SignedInHome } from "./signed-in-home";

/** The first tab: the chosen gym's front desk and the day of one branch. A link's gym only counts for the bell. */
export function LiveStaffHomeScreen({ businessId }: { businessId?: string }) {
  return (
    <TabFrame
      title="Today"
      intro="Arrivals and figures for the gym you choose."
      routeBusinessId={typeof businessId === "string" ? businessId : null}
      resolving={<StatusLine message="Checking your saved staff session…" />}
    >
      <SignedInHome />
    </TabFrame>
  );
}
