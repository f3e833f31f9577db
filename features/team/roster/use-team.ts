import { useState } from "react";
import { gymApi } from "@/api/gym-api";
import { useSave } from "@/data/saves/use-save";
import { ambiguousSaveCopy, classifyWriteFailure, withTimeout } from "@/data/saves/write-attempts";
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
export function useMeasurementSwitch({ businessId, onChanged }: { businessId: string; onChanged: () => void }) {
  const { busy, save } = useSave();
  const [failure, setFailure] = useState<string | null>(null);
  const change = ({ assignmentId, canRecord }: MeasurementRow) =>
    save(async () => {
      setFailure(null);
      try {
        await withTimeout(set({ assignmentId, canRecord: !canRecord }));
        onChanged();
      } catch (error) {
        const isUnclear = classifyWriteFailure(error) === "ambiguous";
        setFailure(isUnclear ? ambiguousSaveCopy : "The permission could not be changed. Nothing was saved. Try again.");
      }
    });
  const set = async (wanted: { assignmentId: string; canRecord: boolean }) => gymApi(businessId).measurementPermissions.set(wanted);
  return { busy, failure, change };
}
