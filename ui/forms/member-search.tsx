import type { Ref } from "react";
import type { TextInputInstance } from "react-native";
import { memberSearchMaxLength } from "@/contracts/members/member-values";
import { ActionButton } from "@/ui/blocks/action-button";
import { StatusLine } from "@/ui/blocks/status-line";
import { useSpokenText } from "@/ui/text/live-text";
import { Choices } from "./choices";
import { Field } from "./field";

export type MemberHit = { id: string; displayName: string; memberNumber: string };

/** "idle" until the first search, and once a hit is chosen. While one runs, the hits of the one before stay. */
export type MemberSearchState = { status: "idle" | "searching" | "found" | "failed"; hits: readonly MemberHit[] };

type MemberSearchProps = {
  label: string;
  text: string;
  onChangeText: (text: string) => void;
  state: MemberSearchState;
  onSearch: () => void;
  onPick: (hit: MemberHit) => void;
  /** What is wrong with the text, or that nobody was chosen. */
  error?: string;
  /** Said when nobody matches. */
  nobody: string;
  disabled?: boolean;
  ground?: "background" | "panel";
  ref?: Ref<TextInputInstance>;
};

/** Finds one member by name or number, when asked to. Who is asked, the server or this phone's copy, is its screen's matter. */
export function MemberSearch({
  label,
  text,
  onChangeText,
  state: { status, hits },
  onSearch,
  onPick,
  error,
  nobody,
  disabled = false,
  ground,
  ref,
}: MemberSearchProps) {
  const searching = status === "searching";
  useSpokenHits(status === "found" ? hits.length : 0);
  return (
    <>
      <Field
        ref={ref}
        label={label}
        placeholder="Name or member number"
        value={text}
        onChangeText={onChangeText}
        maxLength={memberSearchMaxLength}
        plainDigits
        returnKeyType="search"
        onSubmitEditing={onSearch}
        invalid={Boolean(error)}
        editable={!disabled}
        ground={ground}
      />
      <ActionButton variant="quiet" label={searching ? "Searching…" : "Search members"} disabled={searching || disabled} onPress={onSearch} />
      <StatusLine message={error} tone="danger" />
      {status === "failed" ? <StatusLine message="Member search could not be completed. Try again." tone="danger" /> : null}
      {status === "found" && hits.length === 0 ? <StatusLine message={nobody} /> : null}
      <Choices
        name="Members found"
        options={hits.map((hit) => ({ value: hit.id, label: `${hit.displayName} · ${hit.memberNumber}` }))}
        selected={null}
        disabled={searching || disabled}
        onSelect={(id) => {
          const hit = hits.find((found) => found.id === id);
          if (hit) onPick(hit);
        }}
      />
    </>
  );
}

/** Members who were found appear without a word of their own. */
export function useSpokenHits(count: number): void {
  useSpokenText(count === 0 ? null : count === 1 ? "1 member found" : `${count} members found`);
}
