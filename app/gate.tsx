/*
 * Shows the gate screen, which gets no props from the route.
 */
import { GateScreen } from "@/features/start/gate/gate-screen";

export default function GateRoute() {
  return <GateScreen />;
}
