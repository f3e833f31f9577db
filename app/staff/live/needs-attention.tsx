/*
 * Shows what needs attention, outside the tabs' layout, with an optional businessId from the
 * address.
 */
import { useLocalSearchParams } from "expo-router";
import { NeedsAttentionScreen } from "@/features/home/attention/needs-attention-screen";

export default function NeedsAttentionRoute() {
  return <NeedsAttentionScreen {...useLocalSearchParams<{ businessId?: string }>()} />;
}
