import { type ComponentProps, useRef } from "react";
import { type HostInstance, StyleSheet, View } from "react-native";
import { parseRupeesToMinor } from "@/features/finance/kit/fields/parse-rupees";
import { ActionButton } from "@/ui/blocks/action-button";
import { PinnedBar, useReveal } from "@/ui/blocks/pinned-bar";
import { SumLine } from "@/ui/forms/sum-line";
import { formatMinorCurrency } from "@/ui/text/money-format";
import { spacingTokens } from "@/ui/theme/tokens";

/** The money that a form records. */
export type EnteredSum = {
  /** As it is entered, or in minor units where the record says it. Null where the form records that nobody knows it yet. */
  amount: string | number | null;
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

/** A button with the money that it sends, for one among others: amount, currency and branch stand right above it. */
export function MoneyButton({ sum, ...button }: ComponentProps<typeof ActionButton> & Pick<SendButtonProps, "sum">) {
  return (
    <View style={styles.money}>
      {sum ? <Entered {...sum} /> : null}
      <ActionButton {...button} />
    </View>
  );
}

function Entered({ amount, currency, branch = "" }: EnteredSum) {
  const amountMinor = typeof amount === "number" ? amount : parseRupeesToMinor(amount ?? "", currency);
  const words = amount === null ? "Amount unknown" : formatMinorCurrency(amountMinor ?? 0, currency);
  return <SumLine branchName={branch} branchLabel="Branch" amount={words} isEntered={amountMinor !== null} />;
}

const styles = StyleSheet.create({ money: { gap: spacingTokens.xs } });
