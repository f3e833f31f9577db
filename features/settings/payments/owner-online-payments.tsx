/*
 * Lets the owner see and change the Razorpay setup: credentials, webhook address, recording of
 * receipts and removal. The collection mode has to be ready first and the setup second, each
 * behind a gate, before the panel is drawn. useOnlinePayments supplies the setup, the actions and
 * the outcome line, while the credentials form reports its own save through callbacks. The two
 * busy flags are joined, so a save in the form also locks the rows behind it.
 */
import { useState } from "react";
import { ActionRow } from "@/features/settings/action-row";
import type { PaymentCollection } from "@/features/settings/setting-reads";
import { ActionButton } from "@/ui/blocks/action-button";
import { Notice } from "@/ui/blocks/notice";
import { OutcomeLine } from "@/ui/blocks/outcome-line";
import { Panel } from "@/ui/blocks/panel";
import { Row } from "@/ui/blocks/row";
import { FormSheet } from "@/ui/forms/form-sheet";
import { OnlineGate } from "@/ui/loading/online-gate";
import type { OnlineQueryState } from "@/ui/loading/online-query";
import { Note } from "@/ui/text/note";
import { RazorpayForm } from "./razorpay-form";
import { razorpayCredentialsVisible, razorpayStatusView } from "./razorpay-rules";
import { ReceivedEvents } from "./received-events";
import { useOnlinePayments } from "./use-online-payments";
import { WebhookUrl } from "./webhook-url";

/**
 * Used by the panel's info and by the form's intro, so both make the same promise.
 */
const WRITE_ONLY = "Secrets are write-only: this screen never shows a stored secret back.";

const GATE = { what: "the Razorpay configuration", section: "Online payments" };

type OwnerOnlinePaymentsProps = { businessId: string; collection: OnlineQueryState<PaymentCollection> };

export function OwnerOnlinePayments({ businessId, collection }: OwnerOnlinePaymentsProps) {
  const payments = useOnlinePayments(businessId);
  // The form is mounted only while this is true, so closing it also discards the state it holds.
  const [isFormOpen, setIsFormOpen] = useState(false);
  // Set by the form through onBusyChange, because payments.busy does not cover the form's save.
  const [isSaving, setIsSaving] = useState(false);
  const busy = payments.busy || isSaving;
  const openForm = () => {
    payments.clear();
    setIsFormOpen(true);
  };
  const closeForm = () => setIsFormOpen(false);
  // Without the collection mode the status view cannot be worked out, so the gate shows how that
  // read stands. Its child draws nothing, since a ready state does not get this far. The hooks
  // stay above this return because React needs them in the same order on each render.
  if (collection.status !== "ready") {
    return (
      <OnlineGate state={collection} {...GATE}>
        {() => null}
      </OnlineGate>
    );
  }
  const { mode: collectionMode, razorpayAvailable } = collection.data;
  return (
    <OnlineGate state={payments.setup} {...GATE}>
      {({ config, webhookPath }) => {
        // serverEnabled governs recording receipts and managing credentials, but removal hangs on
        // credentialsConfigured alone. Stored credentials can therefore still be removed where the
        // server does not offer Razorpay.
        const view = razorpayStatusView({ collectionMode, razorpayAvailable, config });
        // Follows the collection mode alone. With "cash" on an enabled server, updating and
        // rotating give way to a note, while recording receipts stays on offer. A form that is
        // already open survives this turning false, as the sheet also checks isFormOpen.
        const hasCredentialActions = razorpayCredentialsVisible(collectionMode);
        // An address issued by a rotation goes before the one read with the setup, which may be
        // older. With neither, no address is drawn.
        const path = payments.issuedPath ?? webhookPath;
        return (
          <Panel
            title="Online payments"
            info={[view.announcement, WRITE_ONLY, "Credentials are used only while the Razorpay switch is on in How payments are collected."]}
          >
            {view.facts.map(({ label, value }) => (
              <Row key={label} label={label} value={value} />
            ))}
            {path ? <WebhookUrl path={path} /> : null}
            {view.serverEnabled ? (
              <ActionRow
                label={config.enabled ? "Stop recording webhook receipts" : "Record webhook receipts"}
                disabled={busy}
                onPress={() => payments.recordReceipts(!config.enabled)}
              />
            ) : null}
            {view.serverEnabled && hasCredentialActions ? (
              <>
                <ActionRow label="Update credentials" disabled={busy} onPress={openForm} />
                <ActionRow label="Rotate webhook URL" disabled={busy} onPress={payments.rotateWebhookUrl} />
              </>
            ) : null}
            {view.serverEnabled && !hasCredentialActions ? (
              <Note kind="caption" text="Turn Razorpay on under How payments are collected to manage credentials." />
            ) : null}
            {view.credentialsConfigured ? (
              <ActionRow label="Remove stored credentials" danger disabled={busy} onPress={() => payments.askToRemove(true)} />
            ) : null}
            {payments.isRemoving ? (
              <>
                <Notice label="Remove stored credentials?">
                  Online payments stop working immediately. Razorpay events already recorded stay in Finance, and the webhook URL is revoked. This cannot be
                  undone from the app.
                </Notice>
                <ActionButton label={busy ? "Removing…" : "Yes, remove the credentials"} disabled={busy} onPress={payments.removeCredentials} />
                <ActionButton label="Keep them" variant="quiet" disabled={busy} onPress={() => payments.askToRemove(false)} />
              </>
            ) : null}
            <OutcomeLine {...payments.status} />
            <ReceivedEvents events={payments.events} />
            {hasCredentialActions || isFormOpen ? (
              <FormSheet
                visible={isFormOpen}
                title="Razorpay credentials"
                intro={`${WRITE_ONLY} They are kept only while this form is open, and a retry resends exactly what you typed.`}
                busy={busy}
                onClose={closeForm}
              >
                {isFormOpen ? (
                  <RazorpayForm
                    businessId={businessId}
                    config={config}
                    onBusyChange={setIsSaving}
                    onAnswer={payments.takeOver}
                    onSaved={(message) => {
                      // Closing unmounts the form, so its message is handed to the panel, which
                      // remains on screen.
                      closeForm();
                      payments.say(message);
                    }}
                  />
                ) : null}
              </FormSheet>
            ) : null}
          </Panel>
        );
      }}
    </OnlineGate>
  );
}
