import type { MemberNote } from "@/features/members/record/member-record";
import { ActionButton } from "@/ui/blocks/action-button";
import { ActionPair } from "@/ui/blocks/action-pair";
import { PinnedBar } from "@/ui/blocks/pinned-bar";
import { StatusLine } from "@/ui/blocks/status-line";
import { ThemedText } from "@/ui/text/themed-text";
import { useNoteSave } from "./use-note-save";

type RetractConfirmProps = {
  note: MemberNote;
  businessId: string;
  memberId: string;
  onClose: () => void;
};

export function RetractConfirm({ note, businessId, memberId, onClose }: RetractConfirmProps) {
  const { busy, error, send } = useNoteSave(businessId, "retract");
  const retract = () => send({ memberId, noteId: note.id, expectedRevisionId: note.currentRevision.id }, onClose);
  return (
    <>
      <ThemedText kind="body">
        The note is hidden from the list but its history is kept. Other staff can still see it when they show retracted notes.
      </ThemedText>
      <PinnedBar>
        <StatusLine tone="danger" message={error} />
        <ActionPair
          main={<ActionButton label={busy ? "Retracting…" : "Confirm retract"} disabled={busy} onPress={retract} />}
          other={<ActionButton label="Cancel" variant="quiet" onPress={onClose} />}
        />
      </PinnedBar>
    </>
  );
}
