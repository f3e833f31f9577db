/*
 * Shows the selected gym as a field that opens a list, and passes a choice on to `switchGym`. The
 * selection itself lives in the `selected-gym` store; the component holds only whether the list is
 * open. `switchGym` may ask first and writes to the store only when the switch goes ahead, and the
 * subscription then redraws the field. An only gym skips that path: an effect writes it to the
 * store without asking.
 */
import { useEffect, useState, useSyncExternalStore } from "react";
import { StyleSheet } from "react-native";
import { getSelectedBusinessId, setSelectedBusinessId, subscribeSelectedBusinessId } from "@/auth/selected-gym";
import { NoMembershipPanel } from "@/features/frame/no-membership-panel";
import { Panel } from "@/ui/blocks/panel";
import { ThemedText } from "@/ui/text/themed-text";
import { Icon } from "@/ui/theme/icon";
import { Pressable } from "@/ui/theme/pressable";
import { useThemeColors } from "@/ui/theme/theme";
import { radiusTokens, spacingTokens } from "@/ui/theme/tokens";
import { type GymChoice, GymList } from "./gym-list";
import { switchGym } from "./switch-gym";

type GymSelectorProps = {
  memberships: readonly GymChoice[];
  /** For an account without any gym. */
  emptyCopy: string;
};

/** Shows and changes the selected gym. An account with one gym sees nothing: that gym is selected for it. */
export function GymSelector({ memberships, emptyCopy }: GymSelectorProps) {
  const selectedId = useSyncExternalStore(subscribeSelectedBusinessId, getSelectedBusinessId, getSelectedBusinessId);
  const [open, setOpen] = useState(false);
  const onlyId = memberships.length === 1 ? memberships[0]!.id : null;

  // The store is written after drawing, because other components subscribe to it and must not be
  // updated in the middle of a render. With the only gym "a" and "elsewhere" selected, the effect
  // sets "a"; on the next run both ids are equal and it stops.
  useEffect(() => {
    if (onlyId !== null && onlyId !== selectedId) setSelectedBusinessId(onlyId);
  }, [onlyId, selectedId]);

  // These returns have to stay below the hooks: the number of memberships can change between
  // renders, and React needs the same hooks each time.
  if (onlyId !== null) return null;
  if (memberships.length === 0) return <NoMembershipPanel text={emptyCopy} />;

  const choose = (businessId: string) => {
    // The list closes before the switch is decided. If the user then stays, `selectedId` hasn't
    // changed and the field still names the old gym.
    setOpen(false);
    if (businessId !== selectedId) void switchGym(businessId);
  };
  return (
    <Panel title="Gym">
      <GymField name={memberships.find((gym) => gym.id === selectedId)?.name} onPress={() => setOpen(true)} />
      {selectedId === null ? (
        <ThemedText kind="body" tone="muted">
          Pick a gym to load this screen. Nothing loads until you choose.
        </ThemedText>
      ) : null}
      <GymList visible={open} gyms={memberships} selectedId={selectedId} onChoose={choose} onClose={() => setOpen(false)} />
    </Panel>
  );
}

/**
 * `name` is undefined when no gym is selected and also when the selected id belongs to none of the
 * memberships; both read "Choose a gym".
 */
function GymField({ name, onPress }: { name: string | undefined; onPress: () => void }) {
  const colors = useThemeColors();
  return (
    <Pressable
      role="button"
      aria-label={name === undefined ? "Choose a gym" : `Gym: ${name}. Change gym`}
      accessibilityHint="Opens the gym list"
      onPress={onPress}
      style={({ pressed }) => [styles.field, { backgroundColor: colors.background, borderColor: colors.line, opacity: pressed ? 0.75 : 1 }]}
    >
      <ThemedText kind="body" strong style={styles.name}>
        {name ?? "Choose a gym"}
      </ThemedText>
      <Icon name="chevron-down" size={18} color={colors.muted} />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  field: {
    minHeight: 44,
    flexDirection: "row",
    alignItems: "center",
    gap: spacingTokens.sm,
    borderWidth: 1,
    borderRadius: radiusTokens.sm,
    paddingHorizontal: spacingTokens.md,
    paddingVertical: spacingTokens.xs,
  },
  name: { flex: 1 },
});
