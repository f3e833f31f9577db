/*
 * Renders the two rows of chips that narrow the member list, by segment and by home branch.
 * Neither row holds the choice: it comes in as a prop and a press reports the new one.
 */
import { ChipScroller } from "@/ui/forms/chip-rows";
import { OptionChip } from "@/ui/forms/option-chip";
import { type MemberSegment, memberSegments } from "./member-segments";
import type { GymFacts } from "./use-gym-facts";

type SegmentChipsProps = { selected: MemberSegment; summary: GymFacts["summary"]; onSelect: (segment: MemberSegment) => void };

/**
 * Chips follow the order of memberSegments. With a summary, a segment that can be counted reads
 * like "label · 12"; without one it shows the bare label.
 */
export function SegmentChips({ selected, summary, onSelect }: SegmentChipsProps) {
  // Object.entries widens the keys to plain strings, hence the cast when a press reports the
  // segment.
  return (
    <ChipScroller label="Members to show">
      {Object.entries(memberSegments).map(([segment, { label, countOf }]) => (
        <OptionChip
          key={segment}
          label={summary && countOf ? `${label} · ${countOf(summary)}` : label}
          labelToCome={countOf && `${label} · 00000`}
          selected={segment === selected}
          onPress={() => onSelect(segment as MemberSegment)}
        />
      ))}
    </ChipScroller>
  );
}

/**
 * Null means that no branch is chosen, both in selectedId and in onSelect.
 */
type BranchChipsProps = { branches: GymFacts["branches"]; selectedId: string | null; onSelect: (branchId: string | null) => void };

/** The chosen branch's chip gives the choice up again. */
export function BranchChips({ branches, selectedId, onSelect }: BranchChipsProps) {
  return (
    <ChipScroller label="Home branch">
      <OptionChip label="All branches" selected={selectedId === null} onPress={() => onSelect(null)} />
      {branches.map(({ id, name }) => (
        <OptionChip key={id} label={name} selected={id === selectedId} onPress={() => onSelect(id === selectedId ? null : id)} />
      ))}
    </ChipScroller>
  );
}
