/*
 * Draws the field, the confirmation and the button for a new timezone. Saving opens only when the
 * trimmed zone is not empty, differs from the one in force and the box is ticked. The text and the
 * save come from the hook, the tick is kept here.
 */
import { useState } from "react";
import { ActionButton } from "@/ui/blocks/action-button";
import { PinnedBar } from "@/ui/blocks/pinned-bar";
import { StatusLine } from "@/ui/blocks/status-line";
import { CheckRow } from "@/ui/forms/check-row";
import { Field } from "@/ui/forms/field";
import { isTimezoneSaveEnabled } from "./profile-rules";
import { type ProfileFormProps, useTimezoneChange } from "./use-profile-saves";

export function TimezoneForm(props: ProfileFormProps) {
  const { text: timezone, setText: setTimezone, current, busy, status, save } = useTimezoneChange(props);
  // Starts unticked whenever the form is mounted. The tick is not passed to `save`, which sends
  // its confirmation as a fixed value, so the disabled button is what makes the person confirm
  // first.
  const [confirmed, setConfirmed] = useState(false);
  return (
    <>
      <Field label="Business timezone" value={timezone} onChangeText={setTimezone} editable={!busy} hint="An IANA zone name, such as Asia/Kolkata." />
      <CheckRow
        label="I understand that business-day boundaries will shift."
        detail="Records already stored keep their instant; day labels and new records follow the new zone."
        checked={confirmed}
        disabled={busy}
        onPress={() => setConfirmed(!confirmed)}
      />
      <PinnedBar>
        <StatusLine {...status} />
        <ActionButton
          label={busy ? "Saving…" : "Save timezone"}
          disabled={busy || !isTimezoneSaveEnabled({ timezone, confirmed, current })}
          onPress={() => save(timezone.trim())}
        />
      </PinnedBar>
    </>
  );
}
