import { useRef } from "react";
import { type HostInstance, View } from "react-native";
import { parseRupeesToMinor } from "@/features/finance/kit/fields/parse-rupees";
import { ActionButton } from "@/ui/blocks/action-button";
import { PinnedBar, useReveal } from "@/ui/blocks/pinned-bar";
import { SumLine } from "@/ui/forms/sum-line";
import { formatMinorCurrency } from "@/ui/text/money-format";

/** The money that a form records, as it is entered. */
export type EnteredSum = {
  /** Null where the form records that nobody knows it yet. */
  amount: string | null;
  currency: string;
  /** Its name; undefined while none is chosen. */
  branch: string | undefined;
};

type SendButtonProps = { label: string; disabled?: boolean; sum?: EnteredSum; onPress: () => void };

/** The `button` of an `AttemptForm` that has a sheet's end to itself: in view at any place of the sheet, also above long rows. */
export function SendButton({ label, disabled, sum, onPress }: SendButtonProps) {
  const formEnd = useRef<HostInstance>(null);
  const reveal = useReveal();
  const send = () => {
    onPress();
    // What is still missing is told there. A form that was sent has given way by then.
    requestAnimationFrame(() => reveal(formEnd.current));
  };
  return (
    <View ref={formEnd}>
      <PinnedBar>
        {sum ? <Entered {...sum} /> : null}
        <ActionButton label={label} disabled={disabled} onPress={send} />
      </PinnedBar>
    </View>
  );
}

function Entered({ amount, currency, branch = "" }: EnteredSum) {
  const amountMinor = parseRupeesToMinor(amount ?? "", currency);
  const words = amount === null ? "Amount unknown" : formatMinorCurrency(amountMinor ?? 0, currency);
  return <SumLine branchName={branch} branchLabel="Branch" amount={words} isEntered={amountMinor !== null} />;
}
