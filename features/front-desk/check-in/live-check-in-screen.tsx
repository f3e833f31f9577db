/*
 * Takes the gym and the member from the link, lets the gate settle access, and starts loading only
 * inside the gate. What the gate hands over supplies the account, the gym and the online state;
 * the member id alone is passed on from the link.
 */
import { DeskGate, type DeskGateCopy } from "@/features/frame/desk-gate";
import { Screen } from "@/features/frame/screen";
import { TextPanel } from "@/features/frame/text-panel";
import { BackToMember } from "./back-to-member";
import { CheckInResources } from "./check-in-resources";

const COPY: DeskGateCopy = {
  signedOut: "Sign in again before recording a live visit.",
  unavailableTitle: "Check-in unavailable",
  noCopy: "The staff API could not be reached and this phone has no saved copy of this gym yet. Sync once online before recording visits offline.",
  denied: "This account no longer has access to the selected gym. No member data was requested.",
};

/** Records one visit of one member. Both are named by the link alone; a gym selected meanwhile plays no part. */
export function LiveCheckInScreen({ businessId, memberId }: { businessId?: string; memberId?: string }) {
  // Anything but a string counts as missing, such as a repeated link parameter that arrives as an
  // array.
  const gymId = typeof businessId === "string" ? businessId : null;
  const id = typeof memberId === "string" ? memberId : null;
  // The gate gets a gym only if the member is named too: with id null, the expression id && gymId
  // is null as well. The key joins gym and member, so a change of either mounts the content anew
  // instead of carrying an attempt over to somebody else.
  return (
    <Screen kind="form" title="Live check-in" intro="Record one staff-observed visit for the selected gym.">
      <DeskGate
        businessId={id && gymId}
        copy={COPY}
        withoutGym={<TextPanel title="Check-in unavailable" text="Return to member details and reopen live check-in." />}
        wayOut={<BackToMember businessId={gymId} memberId={id} />}
      >
        {(access) => <CheckInResources key={`${access.businessId}:${id}`} {...access} memberId={id ?? ""} />}
      </DeskGate>
    </Screen>
  );
}
