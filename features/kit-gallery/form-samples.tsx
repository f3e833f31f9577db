/*
 * Shows the form controls in their ordinary, faulty, read-only and disabled states, and the sheets
 * that open over a page. Values that can be changed live in the state of the component that shows
 * them; fixed ones are paired with a handler that does nothing. No entry is stored beyond that
 * state: the save buttons only close a sheet or mark it as busy.
 */
import { useState } from "react";
import { ActionButton } from "@/ui/blocks/action-button";
import { Panel } from "@/ui/blocks/panel";
import { Row } from "@/ui/blocks/row";
import { StatusLine } from "@/ui/blocks/status-line";
import { CheckRow } from "@/ui/forms/check-row";
import { DateTimeFields } from "@/ui/forms/date-time-fields";
import { Field } from "@/ui/forms/field";
import { FormSheet } from "@/ui/forms/form-sheet";
import { MoneyField } from "@/ui/forms/money-field";
import { OptionSheet } from "@/ui/forms/option-sheet";

/**
 * The gym name and the reminders have state, and the first status line follows the reminders. The
 * disabled "Accept cards" row would switch the reminders on, so a press that got through while
 * they are off would show there.
 */
export function FieldSamples() {
  const [name, setName] = useState("");
  const [reminders, setReminders] = useState(true);
  return (
    <Panel title="Gym profile">
      <Field label="Gym name" value={name} onChangeText={setName} autoCapitalize="words" placeholder="As members know it" hint="Shown on passes." />
      <Field label="Daily limit" value="twelve" onChangeText={ignoreText} keyboardType="number-pad" error="Enter a whole number." hint="From 1 to 500." />
      <Field label="Message" value="" onChangeText={ignoreText} multiline placeholder="What members should know" />
      <Field label="Gym code" value="TVK-204" onChangeText={ignoreText} editable={false} hint="Set when the gym was created." />
      <Field label="Provider secret" value="a secret text" onChangeText={ignoreText} secure />
      <CheckRow label="Send reminders" detail="Three days before a membership ends" checked={reminders} onPress={() => setReminders(!reminders)} />
      <CheckRow label="Accept cards" checked={false} disabled onPress={() => setReminders(true)} />
      <StatusLine message={reminders ? "Reminders are on." : "Reminders are off."} />
      <StatusLine message="The profile was not saved." tone="danger" />
    </Panel>
  );
}

export function MoneyAndTimeSamples() {
  const [amount, setAmount] = useState("");
  const [date, setDate] = useState("2031-03-05");
  // Starts as no time of day, so the panel opens in its error state. The mark on the fields and
  // the message both compare with this exact text and have to change together with it.
  const [time, setTime] = useState("25:00");
  return (
    <Panel title="Cash received">
      <MoneyField label="Amount (INR)" currency="INR" value={amount} onChangeText={setAmount} />
      <MoneyField label="Amount (JPY)" currency="JPY" value="1200.50" onChangeText={ignoreText} error="JPY has no decimal places." />
      <DateTimeFields date={{ value: date, onChangeText: setDate }} time={{ value: time, onChangeText: setTime }} invalid={time === "25:00"} />
      <StatusLine message={time === "25:00" ? "Enter a time of the day." : null} tone="danger" />
    </Panel>
  );
}

const CURRENCIES = ["INR", "USD", "EUR", "GBP", "AED", "SGD", "JPY", "KWD", "LKR", "NPR", "BDT"];

export function SheetSamples() {
  // One value names the open sheet, so no two of these three can be open together, and null closes
  // whichever is. The currency picker inside the edit form needs its own flag, because the form
  // has to stay open beneath it.
  const [open, setOpen] = useState<"form" | "busy form" | "options" | null>(null);
  // Shared by both pickers: a currency chosen in either one also shows in the row, on the form's
  // button and in the other picker.
  const [currency, setCurrency] = useState("INR");
  const [choosing, setChoosing] = useState(false);
  const close = () => setOpen(null);
  return (
    <Panel title="Membership plan">
      <Row label="Currency" value={currency} />
      <ActionButton label="Edit plan" onPress={() => setOpen("form")} />
      <ActionButton label="Save a plan that takes long" variant="quiet" onPress={() => setOpen("busy form")} />
      <ActionButton label="Choose a currency" variant="quiet" onPress={() => setOpen("options")} />
      <OptionSheet visible={open === "options"} title="Currency" options={CURRENCIES} selected={currency} onSelect={setCurrency} onClose={close} />
      <FormSheet visible={open === "form"} title="Edit plan" intro="Members who already hold the plan keep their price." onClose={close}>
        <Field label="Price" value="1500" onChangeText={ignoreText} keyboardType="number-pad" />
        <ActionButton label={`Currency: ${currency}`} variant="quiet" onPress={() => setChoosing(true)} />
        <OptionSheet
          visible={choosing}
          title="Plan currency"
          options={CURRENCIES}
          selected={currency}
          onSelect={setCurrency}
          onClose={() => setChoosing(false)}
        />
        <ActionButton label="Save plan" onPress={close} />
      </FormSheet>
      <BusySheet visible={open === "busy form"} onClose={close} />
    </Panel>
  );
}

/**
 * The second button plays the server: Save sets busy, which goes to the sheet and disables Save,
 * until "Let the server answer" clears it. The parent keeps this component mounted and changes
 * only its visibility, so a busy state outlasts the closing of the sheet.
 */
function BusySheet({ visible, onClose }: { visible: boolean; onClose: () => void }) {
  const [busy, setBusy] = useState(false);
  return (
    <FormSheet visible={visible} title="Slow save" busy={busy} onClose={onClose}>
      <ActionButton label={busy ? "Working…" : "Save"} disabled={busy} onPress={() => setBusy(true)} />
      <ActionButton label="Let the server answer" variant="quiet" onPress={() => setBusy(false)} />
    </FormSheet>
  );
}

/**
 * Fits onChangeText without a parameter, since TypeScript accepts a handler that takes fewer
 * arguments than it is given.
 */
function ignoreText() {}
