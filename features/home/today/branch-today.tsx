import { useState } from "react";
import { readLocalBranches, withScopeReader } from "@/data/local/readers";
import { TextPanel } from "@/features/frame/text-panel";
import type { StaffSyncState } from "@/features/shell/sync/staff-sync";
import { ActionButton } from "@/ui/blocks/action-button";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { ChipScroller } from "@/ui/forms/chip-rows";
import { defaultBranchChoice } from "@/ui/forms/default-branch-choice";
import { OptionChip } from "@/ui/forms/option-chip";
import { useFocusReload } from "@/ui/loading/focus-reload";
import { useAsync } from "@/ui/loading/use-async";
import { BranchDay } from "./branch-day";
import { useLastKnown } from "./last-known";
import { readGym } from "./read-gym";

type BranchTodayProps = { businessId: string; accountId: string | null; sync: StaffSyncState | null };

/** Finds the gym's branches, on this phone first, and shows the day of the chosen one. */
export function BranchToday({ businessId, accountId, sync }: BranchTodayProps) {
  const [wantedId, setWantedId] = useState("");
  const hasSnapshot = sync?.snapshot?.hasSnapshot ?? false;
  const local = useAsync(
    async () => (accountId && hasSnapshot ? withScopeReader(accountId, businessId, readLocalBranches) : null),
    [accountId, businessId, hasSnapshot, sync?.snapshot?.cursor],
  );
  const live = useAsync(() => readGym(businessId, (gym) => gym.branches.list()), [businessId]);
  useFocusReload(() => {
    local.reload();
    live.reload();
  });

  const read = (local.status === "ready" ? local.data : null) ?? (live.status === "ready" && live.data.ok ? live.data.data : null);
  const isLoading = local.status === "loading" || live.status === "loading";
  const branches = useLastKnown(read, isLoading);
  if (!branches) {
    if (isLoading) return <LoadingBlock what="branches" />;
    return (
      <TextPanel title="Branches unavailable" text="Today's branches could not be loaded for this gym.">
        <ActionButton label="Try again" onPress={live.reload} />
      </TextPanel>
    );
  }
  if (branches.length === 0) return <TextPanel title="No branches" text="This gym has no branch to show today yet." />;

  const chosenId = defaultBranchChoice(branches, wantedId);
  const branch = branches.find(({ id }) => id === chosenId);
  if (!branch) {
    return (
      <TextPanel title="Choose a branch" text="Pick one branch to load its today view.">
        <ChipScroller>
          {branches.map(({ id, name }) => (
            <OptionChip key={id} label={name} selected={false} onPress={() => setWantedId(id)} />
          ))}
        </ChipScroller>
      </TextPanel>
    );
  }
  return <BranchDay businessId={businessId} accountId={accountId} sync={sync} branch={branch} onSelectBranch={setWantedId} />;
}
