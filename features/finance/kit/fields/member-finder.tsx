/*
 * Draws a search field and, once something has been asked for, the members found as a list to
 * choose from. Text, hits and choice live in the `finder` that the parent passes in, so the form
 * around it can read the chosen member. Typing changes the text alone; the button or the
 * keyboard's search key starts the query.
 */
import { memberSearchMaxLength } from "@/contracts/members/member-values";
import { QueryPanel } from "@/features/finance/kit/records/query-panel";
import { ActionButton } from "@/ui/blocks/action-button";
import { Choices } from "@/ui/forms/choices";
import { Note } from "@/ui/text/note";
import { FinanceField } from "./finance-field";
import type { FoundMember, MemberFinderState } from "./use-member-finder";

type MemberFinderProps = {
  finder: MemberFinderState;
  /** For a form that drops what belonged to another member. */
  onSearch?: () => void;
  onChoose?: (member: FoundMember) => void;
};

export function MemberFinder({ finder: { text, setText, isAsked, hits, chosen, choose, search }, onSearch, onChoose }: MemberFinderProps) {
  const submit = () => {
    // The finder's own search drops its chosen member first; onSearch then lets the form drop what
    // hung on that member, on every submit, even of an unchanged text.
    search();
    onSearch?.();
  };
  return (
    <>
      <FinanceField
        label="Find the member (name, number or phone)"
        placeholder="Tamsu, M-1024, 98200…"
        maxLength={memberSearchMaxLength}
        plainDigits
        value={text}
        onChangeText={setText}
        returnKeyType="search"
        onSubmitEditing={submit}
      />
      <ActionButton variant="quiet" label="Search members" onPress={submit} />
      {isAsked ? (
        <QueryPanel query={hits} what="members" section="Finance">
          {(members) =>
            members.length === 0 ? (
              <Note text="No members match this search." />
            ) : (
              <Choices
                ground="panel"
                name="Members found"
                options={members.map(({ id, label }) => ({ value: id, label }))}
                selected={chosen?.id}
                onSelect={(id) => {
                  const member = members.find((found) => found.id === id);
                  // The list hands back an id only. Without a matching member neither the finder
                  // nor the form is told of a choice.
                  if (!member) return;
                  choose(member);
                  onChoose?.(member);
                }}
              />
            )
          }
        </QueryPanel>
      ) : null}
    </>
  );
}
