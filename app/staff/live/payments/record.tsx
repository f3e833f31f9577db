/*
 * Shows the screen for recording a payment; the address may name a gym, a member, both or neither.
 */
import { useLocalSearchParams } from "expo-router";
import { LivePaymentRecordScreen } from "@/features/front-desk/payment/live-payment-record-screen";

export default function LivePaymentRecordRoute() {
  return <LivePaymentRecordScreen {...useLocalSearchParams<{ businessId?: string; memberId?: string }>()} />;
}
