/*
 * Stands at the entrance to the display and sorts by session first, then by gym. A signed-in
 * session goes on to the membership check, or to the chooser when no gym is known. Any other
 * status stays on the plain page, where no display can be opened.
 */
import { useScreenBusinessId } from "@/auth/selected-gym";
import { useStaffSession } from "@/auth/use-staff-session";
import { ONLINE_SESSION_COPY, SignedInOnly } from "@/features/frame/signed-in-only";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { OfflineState } from "@/ui/blocks/state-panels";
import { BusinessChooser, DisplayPage, GymDisplayAccess } from "./gym-display-access";

/** The display needs the server throughout: a session that only works offline gets none. */
export function LiveGymDisplayScreen({ businessId: routeBusinessId }: { businessId?: string }) {
  const session = useStaffSession();
  // Called before the session is looked at, because hooks must run in the same order on every
  // render.
  const businessId = useScreenBusinessId(routeBusinessId);
  if (session.state.status === "signed-in") return businessId ? <GymDisplayAccess businessId={businessId} /> : <BusinessChooser />;
  return (
    <DisplayPage>
      <SignedInOnly session={session} {...ONLINE_SESSION_COPY} resolving={<LoadingBlock what="your saved staff session" />}>
        <OfflineState onRetry={session.refresh} />
      </SignedInOnly>
    </DisplayPage>
  );
}
