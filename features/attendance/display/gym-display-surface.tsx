/*
 * Holds one gym's display above both of its pages, so that it survives the switch between them:
 * the stage while there is a code, the branch page otherwise.
 */
import { DisplayBranchPage } from "./display-branch-page";
import { DisplayStage } from "./display-stage";
import { useGymDisplay } from "./use-gym-display";

/** Turns this device into a branch's check-in display. */
export function GymDisplaySurface({ businessId, gymName }: { businessId: string; gymName: string }) {
  const display = useGymDisplay(businessId);
  const { stage } = display;
  return stage ? <DisplayStage display={display} stage={stage} gymName={gymName} /> : <DisplayBranchPage display={display} gymName={gymName} />;
}
