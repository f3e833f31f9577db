/*
 * Shows the screen of the More tab, without any props.
 */
import { MoreTabScreen } from "@/features/staff-tools/more/more-tab-screen";

export default function MoreTabRoute() {
  return <MoreTabScreen />;
}
