import { useRouter } from "expo-router";
import { useState } from "react";
import { SafeAreaView } from "react-native-safe-area-context";
import { useScreenBusinessId } from "@/auth/selected-gym";
import { isSigningOut } from "@/auth/staff-session";
import { useStaffSession } from "@/auth/use-staff-session";
import { TextPanel } from "@/features/frame/text-panel";
import { ActionButton } from "@/ui/blocks/action-button";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { useThemeColors } from "@/ui/theme/theme";
import { AttentionColumn } from "./attention-column";
import { NeedsAttentionList } from "./needs-attention-list";

/** Where staff settle what waits for them in a gym, first of all the saves that the server refused. */
export function NeedsAttentionScreen({ businessId }: { businessId?: string }) {
  const colors = useThemeColors();
  return (
    <SafeAreaView edges={["top", "bottom"]} style={{ flex: 1, backgroundColor: colors.background }}>
      <Content businessId={useScreenBusinessId(businessId)} />
    </SafeAreaView>
  );
}

/** The list works on the phone's copy, so it does not wait for the session to be read. */
function Content({ businessId }: { businessId: string | null }) {
  const router = useRouter();
  const { state } = useStaffSession();
  const [openedDuringSignOut] = useState(isSigningOut);
  if (state.status === "signed-out") {
    return (
      <AttentionColumn>
        <TextPanel title="Session ended" text="Sign in again to review unsent saves.">
          <ActionButton label="Go to staff sign-in" onPress={() => router.replace("/staff/login")} />
        </TextPanel>
      </AttentionColumn>
    );
  }
  if (!businessId) {
    return (
      <AttentionColumn>
        <TextPanel title="Gym not selected" text="Return to the live staff home and choose a gym first.">
          <ActionButton label="Back to live staff home" onPress={() => router.dismissTo("/staff/live")} />
        </TextPanel>
      </AttentionColumn>
    );
  }
  // The list would bring the gym's copy back while it is being wiped.
  if (openedDuringSignOut && state.status === "resolving") {
    return (
      <AttentionColumn>
        <LoadingBlock what="unsent saves" />
      </AttentionColumn>
    );
  }
  return <NeedsAttentionList key={businessId} businessId={businessId} />;
}
