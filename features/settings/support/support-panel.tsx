/*
 * Lists the support requests already saved and opens a sheet for a new one. The gate hands over
 * the list once it is read; each entry becomes a row, and the same list goes to the form for
 * comparison when an answer is missing. Sheet and message are separate states, so an outcome can
 * be shown after its sheet has gone.
 */
import { useState } from "react";
import { SettingRow } from "@/features/settings/setting-row";
import { ActionButton } from "@/ui/blocks/action-button";
import { Panel } from "@/ui/blocks/panel";
import { Pill } from "@/ui/blocks/status-chip";
import { StatusLine } from "@/ui/blocks/status-line";
import { FormSheet } from "@/ui/forms/form-sheet";
import { OnlineGate } from "@/ui/loading/online-gate";
import { ThemedText } from "@/ui/text/themed-text";
import { ownerRequestRow } from "./owner-requests";
import { SupportForm } from "./support-form";
import { useOwnerRequests } from "./use-owner-requests";

/** What the owner has asked of Tovrek support. */
export function SupportPanel({ businessId }: { businessId: string }) {
  const requests = useOwnerRequests(businessId);
  // `opening` numbers the sheets, so that a late answer can tell its own from a later one.
  const [sheet, setSheet] = useState({ isOpen: false, opening: 0 });
  const [message, setMessage] = useState<string | null>(null);
  const open = () => {
    // The message of an earlier request must not stand beside a new one.
    setMessage(null);
    setSheet(({ opening }) => ({ isOpen: true, opening: opening + 1 }));
  };
  // Keeps the number, so the next opening gets a higher one and not the same again.
  const close = () => setSheet((held) => ({ ...held, isOpen: false }));
  // A request may be answered after its sheet was closed and another one begun.
  const closeOwn = (opening: number) => setSheet((held) => (held.opening === opening ? { ...held, isOpen: false } : held));
  return (
    <OnlineGate state={requests} what="your saved requests" section="Support requests">
      {(saved) => (
        <Panel title="Tovrek support" info="You can ask Tovrek support to block or unblock this gym. Your account is recorded with the request.">
          <ActionButton label="New request" onPress={open} />
          <StatusLine message={message} />
          {saved.length === 0 ? (
            <ThemedText kind="body" tone="muted">
              No request is saved yet.
            </ThemedText>
          ) : (
            saved
              .map(ownerRequestRow)
              .map(({ key, title, detail, status }) => <SettingRow key={key} title={title} detail={detail} pill={status ? <Pill {...status} /> : null} />)
          )}
          <FormSheet visible={sheet.isOpen} title="New request to Tovrek support" onClose={close}>
            {sheet.isOpen ? (
              <SupportForm
                businessId={businessId}
                requests={saved}
                onSaved={(sent) => {
                  // Closes only the sheet that this callback was made for. If sheet 1 was closed
                  // and sheet 2 opened before the answer came, 1 does not equal 2 and sheet 2
                  // stays.
                  closeOwn(sheet.opening);
                  // Shown in either case, since the request was saved even if its sheet has gone.
                  setMessage(sent);
                }}
              />
            ) : null}
          </FormSheet>
        </Panel>
      )}
    </OnlineGate>
  );
}
