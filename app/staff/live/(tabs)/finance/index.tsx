/*
 * Shows the finance tab and passes on whatever parameters the address has.
 */
import { useLocalSearchParams } from "expo-router";
import { FinanceTabScreen } from "@/features/finance/finance-tab-screen";

export default function FinanceTabRoute() {
  return <FinanceTabScreen {...useLocalSearchParams()} />;
}
