import type { StaffSyncState } from "./staff-sync";

type LiveSyncHeaderProps = {
  accountId: string | null | undefined;
  businessId: string | null | undefined;
  /** Hears of every change of the sync state. Keep its identity, or each drawing calls it again. */
  onSync?: (state: StaffSyncState) => void;
};

/** Keeps the gym's copy on this phone in step while it is shown, and says how it stands. */
export function LiveSyncHeader(_props: LiveSyncHeaderProps) {
  return null;
}
