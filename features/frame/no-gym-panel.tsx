import { useRouter } from "expo-router";
import { ActionButton } from "@/ui/blocks/action-button";
import { TextPanel } from "./text-panel";

/** The texts of the panel, also for a screen that has a way back of its own. */
export const NO_GYM = { title: "Gym not selected", text: "Return to the live staff home and choose a gym first." };

/** For a screen whose link names no gym while none is selected. */
export function NoGymPanel() {
  const router = useRouter();
  return (
    <TextPanel {...NO_GYM}>
      <ActionButton label="Back to live staff home" onPress={() => router.dismissTo("/staff/live")} />
    </TextPanel>
  );
}
