import { noteConfirmedSwitch, setSelectedBusinessId } from "@/auth/selected-gym";
import { readUnsentOutboxSummary } from "@/data/outbox/outbox-db";
import { confirmDialog } from "@/platform/page/confirm-dialog";

/** Asks first while any save waits on this phone, one of the chosen gym included. */
export async function switchGym(businessId: string): Promise<void> {
  const message = gymSwitchMessage(await countUnsentSaves());
  if (message !== null) {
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

/** What to say before another gym is selected; null when nothing waits on this phone. `unsent` is null when it could not be counted. */
function gymSwitchMessage(unsent: number | null): string | null {
  if (unsent === 0) return null;
  const waiting = unsent === null ? "This phone may hold saves that were never sent." : `This phone holds ${unsent} unsent ${unsent === 1 ? "save" : "saves"}.`;
  return `${waiting} Unsent saves wait on this phone until their gym is opened again.`;
}
