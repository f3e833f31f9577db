import { useLocalSearchParams } from "expo-router";
import { PlansScreen } from "@/features/staff-tools/plans-screen";

export default function PlansRoute() {
  return <PlansScreen {...useLocalSearchParams<{ businessId?: string }>()} />;
}
