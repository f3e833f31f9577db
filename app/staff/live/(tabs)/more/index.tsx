import { useLocalSearchParams } from "expo-router";
import { MoreTabScreen } from "@/features/staff-tools/more-tab-screen";

export default function MoreTabRoute() {
  return <MoreTabScreen {...useLocalSearchParams<{ businessId?: string }>()} />;
}
