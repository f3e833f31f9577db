/*
 * Loads the gym's branches, settles which one to show and hands it to BranchDay. The choice lives
 * here, and both the chips below and the branch rows inside BranchDay change it through
 * setWantedId.
 */
import { useState } from "react";
import { TextPanel } from "@/features/frame/text-panel";
import type { StaffSyncState } from "@/features/shell/sync/staff-sync";
import { ActionButton } from "@/ui/blocks/action-button";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { ChipScroller } from "@/ui/forms/chip-rows";
import { defaultBranchChoice } from "@/ui/forms/default-branch-choice";
import { OptionChip } from "@/ui/forms/option-chip";
import { BranchDay } from "./branch-day";
import { useGymBranches } from "./use-gym-branches";

type BranchTodayProps = { businessId: string; accountId: string | null; sync: StaffSyncState | null };

/** Finds the gym's branches, on this phone first, and shows the day of the chosen one. */
export function BranchToday({ businessId, accountId, sync }: BranchTodayProps) {
  // Holds the wish, not the branch on screen: it is weighed against the present list on each
  // render.
  const [wantedId, setWantedId] = useState("");
  const { branches, isLoading, reload } = useGymBranches({ businessId, accountId, sync });
  // No list means loading or failed; an empty list is a real answer and gets its own panel without
  // a retry.
  if (!branches) {
    if (isLoading) return <LoadingBlock what="branches" />;
    return (
      <TextPanel title="Branches unavailable" text="Today's branches could not be loaded for this gym.">
        <ActionButton label="Try again" onPress={reload} />
      </TextPanel>
    );
  }
  if (branches.length === 0) return <TextPanel title="No branches" text="This gym has no branch to show today yet." />;

  const chosenId = defaultBranchChoice(branches, wantedId);
  const branch = branches.find(({ id }) => id === chosenId);
  // Reached when the chosen id matches no branch in the list. No chip is marked as selected,
  // because nothing is shown yet.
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
  // It has no key, so a change of branch keeps BranchDay mounted, and its hooks receive the new id
  // rather than starting over.
  return <BranchDay businessId={businessId} accountId={accountId} sync={sync} branch={branch} onSelectBranch={setWantedId} />;
}
