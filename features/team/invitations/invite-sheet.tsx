import { useState } from "react";
import { ActionButton } from "@/ui/blocks/action-button";
import { FormSheet } from "@/ui/forms/form-sheet";
import { InviteForm } from "./invite-form";

type InviteSheetProps = { businessId: string; inviterRole: string; intro: string; onInvited: (text: string) => void };

/** The button with its form. The sheet stays open after a success: people are often invited one after the other. */
export function InviteSheet({ businessId, inviterRole, intro, onInvited }: InviteSheetProps) {
  const [isOpen, setIsOpen] = useState(false);
  const [busy, setBusy] = useState(false);
  return (
    <>
      <ActionButton label="Invite staff by email" onPress={() => setIsOpen(true)} />
      <FormSheet visible={isOpen} title="Invite staff" intro={intro} busy={busy} onClose={() => setIsOpen(false)}>
        {isOpen ? <InviteForm businessId={businessId} inviterRole={inviterRole} onBusyChange={setBusy} onInvited={onInvited} /> : null}
      </FormSheet>
    </>
  );
}
