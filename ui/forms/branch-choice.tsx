import { Choices } from "./choices";
import type { FieldGround } from "./field-label";

type BranchChoiceProps = {
  /** What the branch is for, for screen readers. */
  name: string;
  ground?: FieldGround;
  branches: readonly { id: string; name: string }[];
  /** Null or an unknown id while none is chosen. */
  selectedId: string | null;
  /** Labels a last choice that stands for no branch and gives the empty text. */
  none?: string;
  disabled?: boolean;
  onSelect: (branchId: string) => void;
};

/** One of the gym's branches. What stands chosen at first is `defaultBranchChoice`. */
export function BranchChoice({ name, ground, branches, selectedId, none, disabled, onSelect }: BranchChoiceProps) {
  const options = branches.map((branch) => ({ value: branch.id, label: branch.name }));
  return (
    <Choices
      name={name}
      ground={ground}
      options={none ? [...options, { value: "", label: none }] : options}
      selected={selectedId}
      disabled={disabled}
      onSelect={onSelect}
    />
  );
}
