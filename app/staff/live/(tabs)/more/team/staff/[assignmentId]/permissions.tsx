/*
 * Shows the permissions screen for the assignmentId in the path, with an optional businessId
 * beside it.
 */
import { useLocalSearchParams } from "expo-router";
import { StaffPermissionsScreen } from "@/features/team/permissions/staff-permissions-screen";

export default function StaffPermissionsRoute() {
  return <StaffPermissionsScreen {...useLocalSearchParams<{ assignmentId: string; businessId?: string }>()} />;
}
