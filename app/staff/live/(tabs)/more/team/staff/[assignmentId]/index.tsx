/*
 * Shows the staff details for the path's assignmentId; the type argument checks nothing at run
 * time.
 */
import { useLocalSearchParams } from "expo-router";
import { StaffDetailScreen } from "@/features/team/staff/staff-detail-screen";

export default function StaffDetailRoute() {
  return <StaffDetailScreen {...useLocalSearchParams<{ assignmentId: string; businessId?: string }>()} />;
}
