/*
 * Shows a branch as a settings row with its member count, open cash sessions, status and the
 * actions that this status permits. Renaming, moving members and deactivating only open a sheet,
 * while reactivating writes at once. The cards share one `busyAction`, so a write on one branch
 * disables the buttons of the others too.
 */
import { SettingRow } from "@/features/settings/setting-row";
import { Pill } from "@/ui/blocks/status-chip";
import { InlineAction } from "@/ui/forms/inline-action";
import type { ManagedBranch } from "./branch-rules";
import { countedMembers } from "./branch-rules";
import type { BranchWrites } from "./use-branch-writes";

export function BranchCard({ branch, writes }: { branch: ManagedBranch; writes: BranchWrites }) {
  const { busyAction, openSheet, reactivate } = writes;
  const { name, activeMemberCount, openCashSessionCount } = branch;
  const isActive = branch.status === "active";
  // The spoken label adds the branch name, as in "Rename North", so that a screen reader can tell
  // the same button on different rows apart.
  const action = (label: string, onPress: () => void) => (
    <InlineAction label={label} spokenLabel={`${label} ${name}`} disabled={busyAction !== null} onPress={onPress} />
  );
  return (
    <SettingRow
      title={name}
      detail={`${countedMembers(activeMemberCount)} · ${openCashSessionCount} open cash`}
      pill={<Pill label={isActive ? "Active" : "Deactivated"} tone={isActive ? "success" : "neutral"} />}
      actions={
        <>
          {action("Rename", () => openSheet({ kind: "rename", branch }))}
          {isActive && activeMemberCount > 0 ? action("Move members", () => openSheet({ kind: "move", branch })) : null}
          {isActive
            ? action(busyAction === "deactivate" ? "Deactivating…" : "Deactivate", () => openSheet({ kind: "deactivate", branch }))
            : action(busyAction === "reactivate" ? "Reactivating…" : "Reactivate", () => reactivate(branch))}
        </>
      }
    />
  );
}
