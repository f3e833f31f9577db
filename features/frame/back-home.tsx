import { useRouter } from "expo-router";
import { createContext, type ReactNode, use } from "react";
import { ActionButton } from "@/ui/blocks/action-button";

const HasOneBelowContext = createContext(false);

/** A panel's way out. It is left out where the screen has its own below. */
export function BackHome({ variant }: { variant?: "quiet" }) {
  const router = useRouter();
  if (use(HasOneBelowContext)) return null;
  // To the tabs that are there already: a second set of them would sync once more.
  return <ActionButton label="Back to live staff home" variant={variant} onPress={() => router.dismissTo("/staff/live")} />;
}

/** For a screen that always ends with the way home, whatever stands above it. */
export function AboveBackHome({ children }: { children: ReactNode }) {
  return (
    <>
      <HasOneBelowContext value={true}>{children}</HasOneBelowContext>
      <BackHome variant="quiet" />
    </>
  );
}
