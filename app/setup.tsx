/*
 * Shows the setup screen, which gets no props from the route.
 */
import { SetupScreen } from "@/features/start/setup/setup-screen";

export default function SetupRoute() {
  return <SetupScreen />;
}
