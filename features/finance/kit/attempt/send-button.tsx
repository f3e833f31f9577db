import { useRef } from "react";
import { type HostInstance, View } from "react-native";
import { ActionButton } from "@/ui/blocks/action-button";
import { PinnedBar, useReveal } from "@/ui/blocks/pinned-bar";

type SendButtonProps = { label: string; disabled?: boolean; onPress: () => void };

/** The `button` of an `AttemptForm` that has a sheet's end to itself: in view at any place of the sheet, also above long rows. */
export function SendButton({ label, disabled, onPress }: SendButtonProps) {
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
        <ActionButton label={label} disabled={disabled} onPress={send} />
      </PinnedBar>
    </View>
  );
}
