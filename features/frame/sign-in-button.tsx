/*
 * Draws the button that opens the staff sign-in screen, in the look its caller picks.
 */
import { ActionButton } from "@/ui/blocks/action-button";
import { openScreen } from "./open-screen";

export function SignInButton({ variant }: { variant?: "primary" | "quiet" }) {
  return <ActionButton label="Go to staff sign-in" variant={variant} onPress={() => openScreen("/staff/login")} />;
}
