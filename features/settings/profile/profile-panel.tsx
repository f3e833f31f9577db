/*
 * Shows the business profile and lets those who may manage it open a sheet for the name or the
 * timezone. The open form gets the profile, the owner's fields and two callbacks from here, and
 * reports back when it is busy or has saved. Two effects carry the name and timezone shown here on
 * to the rest of the app.
 */
import { useEffect, useState } from "react";
import { knownAccount, readAccount } from "@/auth/read-account";
import { learnGymTimeZone } from "@/features/frame/hold-gym-time-zone";
import { RowAction } from "@/features/settings/action-row";
import type { BusinessProfile, PanelOwner } from "@/features/settings/setting-reads";
import { Panel } from "@/ui/blocks/panel";
import { Row } from "@/ui/blocks/row";
import { StatusLine } from "@/ui/blocks/status-line";
import { FormSheet } from "@/ui/forms/form-sheet";
import { formatTimezoneLastChanged } from "./profile-rules";
import { RenameForm } from "./rename-form";
import { TimezoneForm } from "./timezone-form";

type ProfilePanelProps = PanelOwner<"profile"> & { profile: BusinessProfile; canManage: boolean };

export function ProfilePanel({ profile, canManage, ...saving }: ProfilePanelProps) {
  // Read from `saving` without taking it out, since the forms need the business id along with the
  // other owner fields.
  const { businessId } = saving;
  const { name, city, timezone, currency, canEditTimezone, timezoneLastChanged } = profile;
  // One state for both sheets keeps them from being open together. A form is mounted only while
  // its sheet is the open one, so each opening starts from the profile then in force and not from
  // an abandoned draft.
  const [open, setOpen] = useState<"name" | "timezone" | null>(null);
  // Shared by both sheets, which is enough because only one form can be mounted and reporting.
  const [busy, setBusy] = useState(false);
  const [message, setMessage] = useState<string | null>(null);

  // Other screens tell their times by the one, and have the other from the account: whoever changed them, and however that was heard of.
  useEffect(() => learnGymTimeZone(businessId, timezone), [businessId, timezone]);
  // The account is read again only if it is known and lists this gym under another name. The
  // effect follows the id and name alone, so an account that still comes back with the old name
  // does not start a loop of reads.
  useEffect(() => {
    const isRenamed = knownAccount()?.memberships.some((gym) => gym.business_id === businessId && gym.business_name !== name);
    if (isRenamed) void readAccount();
  }, [businessId, name]);

  // The message of an earlier save goes first, or it would still stand on the panel during the
  // next change.
  const openSheet = (sheet: "name" | "timezone") => {
    setMessage(null);
    setOpen(sheet);
  };
  const close = () => setOpen(null);
  // Built once for both forms, as they take the same props.
  const host = {
    ...saving,
    profile,
    onBusyChange: setBusy,
    // Closing unmounts the form and its status line with it, so the success message is kept here
    // and shown on the panel.
    onSaved: (saved: string) => {
      close();
      setMessage(saved);
    },
  };
  return (
    <Panel
      title="Business profile"
      info={[
        canManage
          ? "Rename the gym or change its timezone here. Each change is recorded with your account."
          : "Only the gym owner can rename the gym or change its timezone.",
        timezoneLastChanged ? formatTimezoneLastChanged(timezoneLastChanged) : `The timezone was set when this gym was created: ${timezone}.`,
      ]}
    >
      <Row label="Name" value={name} />
      <Row label="City" value={city || "Not set"} />
      <Row label="Timezone" value={timezone} />
      <Row label="Currency" value={currency} />
      {canManage ? (
        <>
          <RowAction label="Rename gym" onPress={() => openSheet("name")} />
          <RowAction label="Change timezone" disabled={!canEditTimezone} onPress={() => openSheet("timezone")} />
        </>
      ) : null}
      <StatusLine message={message} />
      <FormSheet
        visible={open === "name"}
        title="Rename gym"
        intro="The new name replaces the one every staff screen shows. The change is recorded with your account."
        busy={busy}
        onClose={close}
      >
        {open === "name" ? <RenameForm {...host} /> : null}
      </FormSheet>
      <FormSheet
        visible={open === "timezone"}
        title="Change timezone"
        intro="Business-day boundaries (reports, check-in dates and money dates) follow this timezone. Changing it can move a day's records, so the change needs the confirmation below."
        busy={busy}
        onClose={close}
      >
        {open === "timezone" ? <TimezoneForm {...host} /> : null}
      </FormSheet>
    </Panel>
  );
}
