import { Panel } from "@/ui/blocks/panel";
import { Revealed } from "@/ui/blocks/pinned-bar";
import { StatusLine } from "@/ui/blocks/status-line";
import { ChipScroller } from "@/ui/forms/chip-rows";
import { OptionChip } from "@/ui/forms/option-chip";
import { ThemedText } from "@/ui/text/themed-text";

type HomeBranchPanelProps = {
  branches: readonly { id: string; name: string }[];
  /** Null until something was tapped, the empty text for no home branch. */
  chosenId: string | null;
  error?: string;
  disabled: boolean;
  onChoose: (branchId: string) => void;
};

export function HomeBranchPanel({ branches, chosenId, error, disabled, onChoose }: HomeBranchPanelProps) {
  const [only] = branches;
  return (
    <Panel title="Home branch">
      {branches.length > 1 ? (
        <ChipScroller label="Home branch">
          {[...branches, { id: "", name: "No home branch" }].map(({ id, name }) => (
            <OptionChip key={id} label={name} selected={id === chosenId} disabled={disabled} onPress={() => onChoose(id)} />
          ))}
        </ChipScroller>
      ) : (
        <ThemedText kind="label" tone="muted">
          {only ? `Home branch: ${only.name} (the only branch).` : "No branch is available, so the member is created without a home branch."}
        </ThemedText>
      )}
      {error ? (
        <Revealed>
          <StatusLine tone="danger" message={error} />
        </Revealed>
      ) : null}
    </Panel>
  );
}
