/*
 * Shows the welcome screen, which gets no props from the route.
 */
import { WelcomeScreen } from "@/features/start/welcome-screen";

export default function WelcomeRoute() {
  return <WelcomeScreen />;
}
