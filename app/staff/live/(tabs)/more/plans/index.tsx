/*
 * Shows the plans screen, which gets no props from the route.
 */
import { PlansScreen } from "@/features/staff-tools/plans/plans-screen";

export default function PlansRoute() {
  return <PlansScreen />;
}
