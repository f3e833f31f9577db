import { noteConfirmedSwitch, setSelectedBusinessId } from "@/auth/selected-gym";
import { readUnsentOutboxSummary } from "@/data/outbox/outbox-db";
import { countSavesUnderWay } from "@/data/saves/saves-under-way";
import { confirmDialog } from "@/platform/page/confirm-dialog";
import { isSomethingEntered } from "@/ui/forms/screen-entries";

/** Asks first while any save waits on this phone, one of the chosen gym included, and while something is neither saved nor kept here. */
export async function switchGym(businessId: string): Promise<void> {
  // A save that gets no answer is kept on this phone only while its gym is open. It may be by the time the others are counted.
  const isUnsaved = isSomethingEntered() || countSavesUnderWay() > 0;
  const unsent = unsentMessage(await countUnsentSaves());
  const message = [isUnsaved && UNSAVED, unsent].filter(Boolean).join(" ");
  if (message) {
    const confirmed = await confirmDialog({
      title: "Switch gyms?",
      message,
      confirmLabel: "Switch anyway",
      cancelLabel: "Stay here",
      destructive: true,
    });
    if (!confirmed) return;
    noteConfirmedSwitch(businessId);
  }
  setSelectedBusinessId(businessId);
}

/** Null when they cannot be counted. */
async function countUnsentSaves(): Promise<number | null> {
  try {
    return (await readUnsentOutboxSummary())?.total ?? null;
  } catch {
    return null;
  }
}

const UNSAVED = "Something in an open form is not saved yet and may be lost.";

/** Null when nothing waits on this phone. `unsent` is null when it could not be counted. */
function unsentMessage(unsent: number | null): string | null {
  if (unsent === 0) return null;
  const waiting = unsent === null ? "This phone may hold saves that were never sent." : `This phone holds ${unsent} unsent ${unsent === 1 ? "save" : "saves"}.`;
  return `${waiting} Unsent saves wait on this phone until their gym is opened again.`;
}
