import { BackHome } from "./back-home";
import { TextPanel } from "./text-panel";

/** For a screen whose link names no gym while none is selected. */
export function NoGymPanel() {
  return (
    <TextPanel title="Gym not selected" text="Return to the live staff home and choose a gym first.">
      <BackHome />
    </TextPanel>
  );
}
