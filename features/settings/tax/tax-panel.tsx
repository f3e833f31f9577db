/*
 * Draws the tax settings as rows and the rates as a list, and gives those who can edit the actions
 * that open one of two form sheets. A single state value says which sheet is open, so the two
 * can't be open together. Both forms get the same props: the settings, what the caller passed for
 * saving, and two callbacks through which a save reports that it is running or done. A finished
 * save closes the sheet and leaves its message on the panel.
 */
import { useState } from "react";
import { ActionRow } from "@/features/settings/action-row";
import type { PanelOwner, TaxRate, TaxSettings } from "@/features/settings/setting-reads";
import { SettingRow } from "@/features/settings/setting-row";
import { Panel } from "@/ui/blocks/panel";
import { Row } from "@/ui/blocks/row";
import { Pill } from "@/ui/blocks/status-chip";
import { StatusLine } from "@/ui/blocks/status-line";
import { FormSheet } from "@/ui/forms/form-sheet";
import { InlineAction } from "@/ui/forms/inline-action";
import { formatDay } from "@/ui/text/display-dates";
import { GroupHeading } from "@/ui/text/group-heading";
import { ThemedText } from "@/ui/text/themed-text";
import { TaxRateForm } from "./tax-rate-form";
import { formatBasisPoints, taxRegistrationStatusLabels } from "./tax-rules";
import { TaxSettingsForm } from "./tax-settings-form";

/**
 * A `rate` of null opens the form for a new rate, and a given one opens it for that rate. "No
 * sheet" is null for the whole state, so the two nulls can't be confused.
 */
type OpenSheet = { kind: "settings" } | { kind: "rate"; rate: TaxRate | null };

export function TaxPanel({ settings, ...saving }: PanelOwner<"tax"> & { settings: TaxSettings }) {
  const { baseCurrency, taxRegistrationStatus, taxRegistrationNumber, taxEnabled, rates, canEdit } = settings;
  const [open, setOpen] = useState<OpenSheet | null>(null);
  // Raised and lowered by the form that is saving, and handed to both sheets.
  const [busy, setBusy] = useState(false);
  const [message, setMessage] = useState<string | null>(null);
  const openSheet = (sheet: OpenSheet) => {
    // Clears what was said of an earlier save, which would otherwise still stand there once this
    // sheet is closed without saving.
    setMessage(null);
    setOpen(sheet);
  };
  const close = () => setOpen(null);
  // `saving` is spread first, so the settings and callbacks named after it win over any of the
  // same name.
  const form = {
    ...saving,
    settings,
    onBusyChange: setBusy,
    // Closing unmounts the form and drops its draft. The message is held by the panel, so it
    // outlasts the form that sent it.
    onSaved: (saved: string) => {
      close();
      setMessage(saved);
    },
  };
  // Each form is mounted only while its sheet is open, so every opening starts a fresh draft from
  // the settings or rate of that moment.
  return (
    <Panel
      title="Tax and currency"
      info={[
        "Statutory tax documents stay disabled pending legal and accounting review. Changing the base currency never converts stored amounts.",
        ...(canEdit ? [] : ["Only the gym owner can change these."]),
      ]}
    >
      <Row label="Base currency" value={baseCurrency} />
      <Row label="Registration" value={taxRegistrationStatusLabels[taxRegistrationStatus]} />
      <Row label="Registration number" value={taxRegistrationNumber ?? "Not set"} />
      <Row label="Tax enabled" value={taxEnabled ? "Yes" : "No"} />
      <GroupHeading text="Rates" />
      {rates.length === 0 ? (
        <ThemedText kind="body" tone="muted">
          No tax rate is defined.
        </ThemedText>
      ) : (
        rates.map((rate) => (
          <SettingRow
            key={rate.id}
            title={rate.name}
            detail={`${formatBasisPoints(rate.rateBasisPoints)} · from ${formatDay(rate.effectiveFrom)}`}
            pill={<Pill label={rate.enabled ? "Enabled" : "Disabled"} tone={rate.enabled ? "success" : "neutral"} />}
            actions={canEdit ? <InlineAction label="Edit" spokenLabel={`Edit ${rate.name}`} onPress={() => openSheet({ kind: "rate", rate })} /> : null}
          />
        ))
      )}
      {canEdit ? (
        <>
          <ActionRow label="Change settings" onPress={() => openSheet({ kind: "settings" })} />
          <ActionRow label="Add tax rate" onPress={() => openSheet({ kind: "rate", rate: null })} />
        </>
      ) : null}
      <StatusLine message={message} />
      <FormSheet visible={open?.kind === "settings"} title="Tax and currency settings" busy={busy} onClose={close}>
        {open?.kind === "settings" ? <TaxSettingsForm {...form} /> : null}
      </FormSheet>
      <FormSheet visible={open?.kind === "rate"} title={open?.kind === "rate" && open.rate ? "Change tax rate" : "New tax rate"} busy={busy} onClose={close}>
        {open?.kind === "rate" ? <TaxRateForm {...form} rate={open.rate} /> : null}
      </FormSheet>
    </Panel>
  );
}
