import { QueryPanel } from "@/features/finance/kit/records/query-panel";
import { BranchChoice } from "@/ui/forms/branch-choice";
import type { OnlineQueryState } from "@/ui/loading/online-query";

type BranchFieldProps = {
  /** What the branch is for, for screen readers. */
  name?: string;
  branches: OnlineQueryState<readonly { id: string; name: string }[]>;
  selectedId: string | null;
  onSelect: (branchId: string) => void;
};

/** The branch of a finance record, once the gym's branches are read. */
export function BranchField({ name = "Branch", branches, selectedId, onSelect }: BranchFieldProps) {
  return (
    <QueryPanel query={branches} what="branches" section="Finance">
      {(listed) => <BranchChoice ground="panel" name={name} branches={listed} selectedId={selectedId} onSelect={onSelect} />}
    </QueryPanel>
  );
}
