/*
 * Shows the attendance tab and passes on the address's parameters, with businessId optional.
 */
import { useLocalSearchParams } from "expo-router";
import { AttendanceTabScreen } from "@/features/attendance/attendance-tab-screen";

export default function AttendanceTabRoute() {
  return <AttendanceTabScreen {...useLocalSearchParams<{ businessId?: string }>()} />;
}
