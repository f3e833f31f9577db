/*
 * Shows the waiting screen, which gets no props from the route.
 */
import { WaitingScreen } from "@/features/start/waiting-screen";

export default function WaitingRoute() {
  return <WaitingScreen />;
}
