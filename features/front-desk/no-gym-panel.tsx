import { useRouter } from "expo-router";
import { TextPanel } from "@/features/shell/text-panel";
import { ActionButton } from "@/ui/action-button";

/** For a screen whose link names no gym while none is selected. */
export function NoGymPanel() {
  const router = useRouter();
  return (
    <TextPanel title="Gym not selected" text="Return to the live staff home and choose a gym first.">
      <ActionButton label="Back to live staff home" onPress={() => router.dismissTo("/staff/live")} />
    </TextPanel>
  );
}
