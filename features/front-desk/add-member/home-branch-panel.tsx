/*
 * Shows the choice of a home branch when there are at least two, and otherwise a plain sentence,
 * with any error below it. It holds no state: the caller owns the choice and hears of a new one
 * through onChoose.
 */
import { Panel } from "@/ui/blocks/panel";
import { Revealed } from "@/ui/blocks/pinned-bar";
import { StatusLine } from "@/ui/blocks/status-line";
import { BranchChoice } from "@/ui/forms/branch-choice";
import { Note } from "@/ui/text/note";

type HomeBranchPanelProps = {
  branches: readonly { id: string; name: string }[];
  /** Null until something was tapped, the empty text for no home branch. */
  chosenId: string | null;
  error?: string;
  disabled: boolean;
  onChoose: (branchId: string) => void;
};

export function HomeBranchPanel({ branches, chosenId, error, disabled, onChoose }: HomeBranchPanelProps) {
  // Read when the list has at most one entry. For an empty list it is undefined, which picks the
  // sentence about no branch.
  const [only] = branches;
  return (
    <Panel title="Home branch">
      {branches.length > 1 ? (
        <BranchChoice name="Home branch" branches={branches} selectedId={chosenId} none="No home branch" disabled={disabled} onSelect={onChoose} />
      ) : (
        <Note text={only ? `Home branch: ${only.name} (the only branch).` : "No branch is available, so the member is created without a home branch."} />
      )}
      {error ? (
        <Revealed>
          <StatusLine tone="danger" message={error} />
        </Revealed>
      ) : null}
    </Panel>
  );
}
