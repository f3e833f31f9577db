/*
 * Shows the attendance powers a role can have, followed by the measurement and announcement
 * switches. The role decides which capabilities are offered and whether a switch can be toggled at
 * all. In read mode the panel lists held grants with their scope; in edit mode each option becomes
 * a tick and each toggleable switch gains a check row. Saved values arrive through switches, while
 * staged ones live in edits, which also receives each press.
 */
import { grantScopeLabel, type TeamAssignment } from "@/features/team/model/permission-model";
import {
  announcementAccessForRole,
  measurementAccessForRole,
  type SwitchAccess,
  teamCapabilityLabel,
  teamCapabilityOptionsForRole,
} from "@/features/team/model/permission-tables";
import { Panel } from "@/ui/blocks/panel";
import { Row } from "@/ui/blocks/row";
import { CheckRow } from "@/ui/forms/check-row";
import { GroupHeading } from "@/ui/text/group-heading";
import { ThemedText } from "@/ui/text/themed-text";
import type { SwitchValues } from "./permission-plan";
import { PowerTick } from "./power-tick";
import type { PermissionEdits } from "./use-permission-edits";

type GeneralPanelProps = { assignment: TeamAssignment; switches: SwitchValues; edits: PermissionEdits; scopeName: string };

/** The attendance powers and the two switches. */
export function GeneralPanel({ assignment, switches, edits, scopeName }: GeneralPanelProps) {
  const { role, staffCapabilities } = assignment;
  // Depends on the role alone, so it can be empty; edit mode then says that attendance grants are
  // not available.
  const options = teamCapabilityOptionsForRole(role);
  return (
    <Panel title="General">
      <GroupHeading text="Attendance and access" />
      {options.map((capability) => {
        const label = teamCapabilityLabel(capability);
        if (edits.isEditing) return <PowerTick key={capability} label={label} power={{ kind: "staff", capability }} edits={edits} scopeName={scopeName} />;
        const held = staffCapabilities.find((grant) => grant.capability === capability);
        // An option without a grant renders nothing in read mode; the muted line below appears
        // once the person has no staff grant whatsoever.
        return held ? <Row key={capability} label={label} value={grantScopeLabel(held)} /> : null;
      })}
      {!edits.isEditing && staffCapabilities.length === 0 ? (
        <ThemedText kind="body" tone="muted">
          No attendance grant is active.
        </ThemedText>
      ) : null}
      {edits.isEditing && options.length === 0 ? (
        <ThemedText kind="body" tone="muted">
          Attendance grants are not available to this role.
        </ThemedText>
      ) : null}
      <PersonalSwitch kind="measurement" access={measurementAccessForRole(role)} switches={switches} edits={edits} />
      <PersonalSwitch kind="announcement" access={announcementAccessForRole(role)} switches={switches} edits={edits} />
    </Panel>
  );
}

/**
 * Keyed first by switch, then by state. The always and none entries are looked up directly by the
 * SwitchAccess value, so their names must match that type; on and off are chosen from the saved
 * value when access is "toggle".
 */
const TEXTS = {
  measurement: {
    title: "Measurements",
    always: "Owners and admins can always record measurements.",
    none: "Measurements are not available to this role.",
    on: "Allowed to record member measurements.",
    off: "Not allowed to record member measurements.",
    label: "Can record measurements",
    detail: "Records and reads member body measurements.",
  },
  announcement: {
    title: "Announcements",
    always: "Owners and admins can always send announcements.",
    none: "Announcements are not available to this role.",
    on: "Allowed to send announcements.",
    off: "Not allowed to send announcements.",
    label: "Can send announcements",
    detail: "Composes and sends gym announcements.",
  },
};

type PersonalSwitchProps = { kind: keyof SwitchValues; access: SwitchAccess; switches: SwitchValues; edits: PermissionEdits };

/**
 * The sentence under the heading follows the saved value, the check row the value from edits.
 * After ticking measurements for someone without them, the sentence still reads "Not allowed to
 * record member measurements." because nothing has been sent yet. With access "always" or "none"
 * there is no check row, even in edit mode.
 */
function PersonalSwitch({ kind, access, switches, edits }: PersonalSwitchProps) {
  const texts = TEXTS[kind];
  return (
    <>
      <GroupHeading text={texts.title} />
      <ThemedText kind="body" tone="muted">
        {access === "toggle" ? texts[switches[kind] ? "on" : "off"] : texts[access]}
      </ThemedText>
      {edits.isEditing && access === "toggle" ? (
        <CheckRow
          label={texts.label}
          detail={texts.detail}
          checked={edits.switchValue(kind)}
          disabled={edits.isApplying}
          onPress={() => edits.toggleSwitch(kind)}
        />
      ) : null}
    </>
  );
}
