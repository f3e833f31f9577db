/*
 * Draws the roster as one flat list, in which a person's name is a row just like the grants below
 * it. A short list is laid out in full, while a longer one goes into a virtual list with a height
 * of its own. Both ways use the same row function, so they look alike.
 */
import { StyleSheet, useWindowDimensions, View } from "react-native";
import { type BranchRef, branchScopeName } from "@/features/team/model/permission-model";
import { teamCapabilityLabel } from "@/features/team/model/permission-tables";
import { VirtualList } from "@/ui/blocks/virtual-list";
import { CheckRow } from "@/ui/forms/check-row";
import { GroupHeading } from "@/ui/text/group-heading";
import { spacingTokens } from "@/ui/theme/tokens";
import type { PersonWithGrants, RosterGrant } from "./batch-rules";

type RosterGrantListProps = {
  people: readonly PersonWithGrants[];
  branches: readonly BranchRef[];
  /** The ids of what is ticked. */
  chosen: readonly string[];
  disabled: boolean;
  onToggle: (grantId: string) => void;
};

/** How many rows are drawn at once; a large team has hundreds. */
const FEW_ROWS = 40;
/**
 * At a window height of 800 the long list is 400 high.
 */
const SHARE_OF_WINDOW = 0.5;

/**
 * The two kinds are told apart by whether name is present, so a grant row must not get a name
 * field.
 */
type ListRow = { key: string; name: string } | { key: string; grant: RosterGrant };

/** Every attendance grant below its holder's name. */
export function RosterGrantList({ people, branches, chosen, disabled, onToggle }: RosterGrantListProps) {
  const { height } = useWindowDimensions();
  // Names count as rows too: 10 people with 3 grants each make 40 rows, which is still the short
  // form. Assignment ids and grant ids share one set of keys.
  const rows: ListRow[] = people.flatMap(({ assignmentId, displayName, grants }) => [
    { key: assignmentId, name: displayName },
    ...grants.map((grant) => ({ key: grant.grantId, grant })),
  ]);
  const draw = (row: ListRow) => {
    if ("name" in row) {
      return <GroupHeading text={row.name} />;
    }
    // The name is repeated in the spoken label, because a screen reader that lands on a row does
    // not hear the heading above it.
    const { grantId, displayName, capability, branchId } = row.grant;
    const label = teamCapabilityLabel(capability);
    const scopeName = branchScopeName(branchId, branches);
    return (
      <CheckRow
        label={label}
        spokenLabel={`${displayName}: ${label} — ${scopeName}`}
        detail={scopeName}
        checked={chosen.includes(grantId)}
        disabled={disabled}
        onPress={() => onToggle(grantId)}
      />
    );
  };
  const item = (row: ListRow) => (
    <View key={row.key} style={styles.row}>
      {draw(row)}
    </View>
  );
  if (rows.length <= FEW_ROWS) return <View>{rows.map(item)}</View>;
  // Ticks and the disabled state are not part of the rows, so they go in as extraData to have the
  // visible rows redrawn.
  return (
    <VirtualList
      data={rows}
      keyExtractor={({ key }) => key}
      extraData={[chosen, disabled]}
      renderItem={(drawn) => item(drawn.item)}
      nestedScrollEnabled
      style={{ height: height * SHARE_OF_WINDOW }}
    />
  );
}

const styles = StyleSheet.create({ row: { paddingBottom: spacingTokens.sm } });
