/*
 * Shows what somebody may do with measurements and announcements, and leads to the page where that
 * is changed. The role decides first, through the two access tables; the switch values from the
 * parent count just where the role leaves the matter open. Owners get a notice in place of the
 * button.
 */
import { useRouter } from "expo-router";
import type { TeamAssignment } from "@/features/team/model/permission-model";
import { announcementAccessForRole, measurementAccessForRole, type SwitchAccess } from "@/features/team/model/permission-tables";
import { ActionButton } from "@/ui/blocks/action-button";
import { Notice } from "@/ui/blocks/notice";
import { Panel } from "@/ui/blocks/panel";
import { Row } from "@/ui/blocks/row";

type AccessPanelProps = { assignment: TeamAssignment; businessId: string; canRecord: boolean; canSend: boolean };

export function AccessPanel({ assignment, businessId, canRecord, canSend }: AccessPanelProps) {
  const router = useRouter();
  const { assignmentId, role } = assignment;
  const openPermissions = () =>
    router.push({ pathname: "/staff/live/(tabs)/more/team/staff/[assignmentId]/permissions", params: { assignmentId, businessId } });
  return (
    <Panel title="Access" info="The Measurements and Announcements switches sit on the permissions page, with attendance grants and finance permissions.">
      <Row label="Measurements" value={accessLabel(measurementAccessForRole(role), canRecord ? "Allowed" : "Not allowed")} />
      <Row label="Announcements" value={accessLabel(announcementAccessForRole(role), canSend ? "Can send" : "Cannot send")} />
      {role === "owner" ? (
        <Notice label="Owners hold full access">The owner holds every permission in this gym implicitly, so there is nothing to grant or revoke here.</Notice>
      ) : (
        <ActionButton label="Manage permissions" onPress={openPermissions} />
      )}
    </Panel>
  );
}

/**
 * The role outranks the switch: with "toggle" the caller's text comes back as it is, so a
 * measurements switch that is on reads "Allowed"; with "always" the text is ignored and the row
 * reads "Always allowed" even when canRecord is false.
 */
function accessLabel(access: SwitchAccess, switched: string): string {
  if (access === "toggle") return switched;
  return access === "always" ? "Always allowed" : "Not available";
}
