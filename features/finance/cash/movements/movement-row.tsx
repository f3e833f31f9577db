/*
 * Shows one movement as a record row and, when a callback is given, an action below it to correct
 * the movement. It decides nothing about permission itself: the presence of onCorrect is the whole
 * condition.
 */
import { StyleSheet, View } from "react-native";
import type { CashMovement } from "@/features/finance/cash/cash-records";
import { RecordRow } from "@/features/finance/kit/records/record-row";
import { InlineAction } from "@/ui/forms/inline-action";
import { spacingTokens } from "@/ui/theme/tokens";
import { movementMeta, movementTitle } from "./movement-rules";

type MovementRowProps = {
  movement: CashMovement;
  /** Only where it may be corrected. */
  onCorrect?: () => void;
};

export function MovementRow({ movement, onCorrect }: MovementRowProps) {
  // Used a second time in the spoken label, since the visible label is the same on each row and
  // would not say which amount it corrects.
  const title = movementTitle(movement);
  return (
    <>
      <RecordRow title={title} meta={movementMeta(movement)} />
      {onCorrect ? (
        <View style={styles.action}>
          <InlineAction label="Correct as recording error" spokenLabel={`Correct as recording error: ${title}`} onPress={onCorrect} />
        </View>
      ) : null}
    </>
  );
}

/**
 * The negative top margin pulls the action up towards the row it belongs to.
 */
const styles = StyleSheet.create({
  action: { alignItems: "flex-start", marginTop: -spacingTokens.sm, paddingHorizontal: spacingTokens.lg, paddingBottom: spacingTokens.sm },
});
