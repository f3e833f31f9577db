/*
 * Renders a list of records as the rows of one card, with no view around them all that could draw
 * its frame. Each row therefore draws its own piece of the frame, and its place in the list
 * decides which edges and corners it gets. The caller's `describe` turns a record into the props
 * of its row.
 */
import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { Rows } from "@/features/frame/screen";
import { useThemeColors } from "@/ui/theme/theme";
import { radiusTokens, spacingTokens } from "@/ui/theme/tokens";
import { RecordRow, type RecordRowProps } from "./record-row";

type RecordRowsProps<Item> = {
  records: readonly Item[];
  describe: (record: Item) => RecordRowProps;
  /** Follows the rows; drawn outside the section's own providers. */
  below?: ReactNode;
};

/** The one long list of a section, as a card like `ListCard`: only the rows in view exist. Stands last in its section. */
export function RecordRows<Item extends { id: string }>({ records, describe, below }: RecordRowsProps<Item>) {
  // It is -1 for an empty list. It also goes in as `extraData`, so that rows are drawn again when
  // the count changes: with a sixth record, the fifth has to lose its bottom edge.
  const last = records.length - 1;
  return (
    <Rows
      data={records}
      extraData={last}
      keyExtractor={({ id }) => id}
      renderItem={({ item, index }) => (
        <CardPart isFirst={index === 0} isLast={index === last}>
          <RecordRow {...describe(item)} />
        </CardPart>
      )}
      ListFooterComponent={below ? <View style={styles.below}>{below}</View> : null}
    />
  );
}

function CardPart({ isFirst, isLast, children }: { isFirst: boolean; isLast: boolean; children: ReactNode }) {
  const { panel, line } = useThemeColors();
  // A single record is both first and last and gets all four corners. The later styles win, so the
  // hairline on top becomes a full border on the first row.
  return <View style={[styles.part, { backgroundColor: panel, borderColor: line }, isFirst && styles.first, isLast && styles.last]}>{children}</View>;
}

const styles = StyleSheet.create({
  part: { borderLeftWidth: 1, borderRightWidth: 1, borderTopWidth: StyleSheet.hairlineWidth, overflow: "hidden" },
  first: { marginTop: spacingTokens.md, borderTopWidth: 1, borderTopLeftRadius: radiusTokens.lg, borderTopRightRadius: radiusTokens.lg },
  last: { borderBottomWidth: 1, borderBottomLeftRadius: radiusTokens.lg, borderBottomRightRadius: radiusTokens.lg },
  below: { paddingTop: spacingTokens.md, gap: spacingTokens.md },
});
