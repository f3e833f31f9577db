import { gymApi } from "@/api/gym-api";
import { sendUnkeyed } from "@/data/saves/send-attempt";
import { useToldSave } from "@/data/saves/use-told-save";
import { useOnlineQuery } from "@/ui/loading/online-query";

/** All that the owner's team screen shows, read together: one failure fails all. */
export function useTeam(businessId: string) {
  return useOnlineQuery(() => readTeam(businessId), [businessId]);
}

type TeamData = Awaited<ReturnType<typeof readTeam>>;

async function readTeam(businessId: string) {
  const api = gymApi(businessId);
  const [list, branchAdmin, invitations, measurement] = await Promise.all([
    api.teamStaff.list(),
    api.branches.manage(),
    api.teamStaff.pendingInvitations(),
    api.measurementPermissions.list(),
  ]);
  return { list, branchAdmin, invitations, measurement };
}

export type MeasurementRow = TeamData["measurement"]["permissions"][number];

/** The switch names the wanted value, so that sending it again does no harm. A row changes only when the fresh list arrives. */
export function useMeasurementSwitch({ businessId, rows }: { businessId: string; rows: readonly MeasurementRow[] }) {
  const { busy, status, run } = useToldSave({ title: "Measurements access", facts: rows });
  const change = ({ assignmentId, displayName, canRecord }: MeasurementRow) => {
    const work = () =>
      sendUnkeyed(async () => gymApi(businessId).measurementPermissions.set({ assignmentId, canRecord: !canRecord }), {
        // The row itself shows it.
        saved: () => "",
        refused: () => "The permission could not be changed. Nothing was saved. Try again.",
        isThere: (newest: readonly MeasurementRow[]) => newest.some((row) => row.assignmentId === assignmentId && row.canRecord !== canRecord),
      });
    run(work, { subject: assignmentId, about: displayName });
  };
  return { busy, status, change };
}
