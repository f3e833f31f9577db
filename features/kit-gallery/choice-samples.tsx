/*
 * Samples of controls that pick something: a payment panel for method, month, branch and currency,
 * and a member search over two fixed members. Each component holds the state and hands value and
 * setter to its controls, so what they show as chosen follows from the state here.
 */
import { useState } from "react";
import { Panel } from "@/ui/blocks/panel";
import { StatusLine } from "@/ui/blocks/status-line";
import { Share, WrapRow } from "@/ui/blocks/wrap-row";
import { BranchChoice } from "@/ui/forms/branch-choice";
import { Choices } from "@/ui/forms/choices";
import { InlineAction } from "@/ui/forms/inline-action";
import { ListField } from "@/ui/forms/list-field";
import { type MemberHit, MemberSearch, type MemberSearchState } from "@/ui/forms/member-search";
import { ThemedText } from "@/ui/text/themed-text";

/**
 * The as const keeps each value a literal, and the method state below takes its type from them: a
 * text outside this list doesn't compile there.
 */
const METHODS = [
  { value: "cash", label: "Cash" },
  { value: "upi", label: "UPI" },
  { value: "bank", label: "Bank transfer" },
  { value: "card", label: "Card terminal", disabled: true },
] as const;

const MONTHS = ["January", "February", "March", "April", "May", "June", "July"].map((label) => ({ value: label, label }));

const CURRENCIES = ["INR", "JPY", "KWD"];

const BRANCHES = [
  { id: "north", name: "North Hall" },
  { id: "river", name: "River Walk Strength and Conditioning Centre" },
];

/**
 * A null branch is the "No branch" choice. Clear in the panel's header and Remove in the last row
 * both go back to it, and Remove is disabled while the branch is null already.
 */
export function ChoiceSamples() {
  const [method, setMethod] = useState<(typeof METHODS)[number]["value"]>("upi");
  const [month, setMonth] = useState("March");
  const [currency, setCurrency] = useState("INR");
  const [branchId, setBranchId] = useState<string | null>(null);
  return (
    <Panel title="Payment" action={<InlineAction label="Clear" spokenLabel="Clear the branch" onPress={() => setBranchId(null)} />}>
      <Choices name="Method" options={METHODS} selected={method} onSelect={setMethod} />
      <Choices name="Month" options={MONTHS} selected={month} sideways onSelect={setMonth} />
      <BranchChoice name="Branch of the payment" branches={BRANCHES} selectedId={branchId} none="No branch" onSelect={setBranchId} />
      <ListField label="Currency of the payment" title="Choose its currency" options={CURRENCIES} value={currency} disabled={false} onSelect={setCurrency} />
      <WrapRow align="center">
        <Share>
          <ThemedText kind="label">A payment of today</ThemedText>
        </Share>
        <InlineAction label="Remove" tone="danger" disabled={branchId === null} onPress={() => setBranchId(null)} />
      </WrapRow>
    </Panel>
  );
}

const MEMBERS: MemberHit[] = [
  { id: "asha", displayName: "Asha Rao", memberNumber: "M-0042" },
  { id: "ravi", displayName: "Ravi Krishnamurthy", memberNumber: "M-0108" },
];

/**
 * Typing changes only the text; the hits change when a search runs, so they can lag behind the
 * field. A pick stores the member and empties the hits, while the text stays as typed.
 */
export function MemberSearchSample() {
  const [text, setText] = useState("");
  const [state, setState] = useState<MemberSearchState>({ status: "idle", hits: [] });
  const [chosen, setChosen] = useState<MemberHit | null>(null);
  // Matches anywhere in the name, whatever the case: "RAO" finds Asha Rao, and "sh" finds both
  // members. An empty text is part of any name and finds both too. Without a match the status is
  // still "found", which keeps a vain search apart from the idle state.
  const search = () => setState({ status: "found", hits: MEMBERS.filter(({ displayName }) => displayName.toLowerCase().includes(text.toLowerCase())) });
  const pick = (hit: MemberHit) => {
    setChosen(hit);
    setState({ status: "idle", hits: [] });
  };
  return (
    <Panel title="Paying member">
      <MemberSearch label="Find a member" text={text} onChangeText={setText} state={state} onSearch={search} onPick={pick} nobody="Nobody matches." />
      <StatusLine message={chosen ? `Chosen: ${chosen.displayName}` : undefined} />
    </Panel>
  );
}
