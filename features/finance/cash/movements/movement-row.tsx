import { useState } from "react";
import { StyleSheet, View } from "react-native";
import type { CashDeposit, CashMovement, CashSessionRights } from "@/features/finance/cash/cash-records";
import type { CashContext } from "@/features/finance/cash/use-cash-write";
import type { FormHost } from "@/features/finance/kit/attempt/attempt-form";
import { useBusinessApi } from "@/features/finance/kit/business-api";
import { BusinessApiUnavailable } from "@/features/finance/kit/business-api-unavailable";
import { RecordRow } from "@/features/finance/kit/records/record-row";
import { InlineAction } from "@/ui/forms/inline-action";
import { useInnerSheet } from "@/ui/sheets/inner-sheet";
import { spacingTokens } from "@/ui/theme/tokens";
import { MovementCorrection } from "./movement-correction";
import { canCorrectMovement, movementMeta, movementTitle } from "./movement-rules";

type MovementRowProps = FormHost & {
  context: CashContext;
  movement: CashMovement;
  permissions: CashSessionRights;
  /** Of a movement that took cash to the bank. */
  deposit?: CashDeposit;
};

export function MovementRow({ context, movement, permissions, deposit, ...host }: MovementRowProps) {
  const api = useBusinessApi(context.businessId);
  const [isAsked, setIsAsked] = useState(false);
  const correction = useInnerSheet();
  if (!api) return <BusinessApiUnavailable what="Cash movement" />;
  const title = movementTitle(movement);
  const correct = () => {
    setIsAsked(true);
    correction.open();
  };
  return (
    <>
      <RecordRow title={title} meta={movementMeta(movement)} />
      {canCorrectMovement(movement, permissions, deposit) ? (
        <View style={styles.action}>
          <InlineAction label="Correct as recording error" spokenLabel={`Correct as recording error: ${title}`} onPress={correct} />
        </View>
      ) : null}
      {/* It keeps the typed reason, and a refusal although the movement may no longer be corrected. */}
      {isAsked ? <MovementCorrection context={context} movement={movement} sheet={correction} {...host} /> : null}
    </>
  );
}

const styles = StyleSheet.create({
  action: { alignItems: "flex-start", marginTop: -spacingTokens.sm, paddingHorizontal: spacingTokens.lg, paddingBottom: spacingTokens.sm },
});
