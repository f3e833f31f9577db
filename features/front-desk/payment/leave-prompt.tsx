import { AlertText } from "@/features/frame/alert-text";
import { ActionButton } from "@/ui/blocks/action-button";
import { Panel } from "@/ui/blocks/panel";
import { Revealed } from "@/ui/blocks/pinned-bar";
import type { LeaveGuard } from "./use-leave-guard";

/** Asked when somebody is about to leave a report that may or may not have been saved. */
export function LeavePrompt({ leave }: { leave: LeaveGuard }) {
  if (!leave.asking) return null;
  return (
    <Revealed>
      <Panel title="Leave with an unconfirmed payment?">
        <AlertText text="It stays saved here, ready to retry." />
        <ActionButton label="Keep editing" variant="quiet" onPress={leave.stay} />
        <ActionButton label="Leave and keep it" variant="quiet" onPress={leave.leaveAndKeep} />
      </Panel>
    </Revealed>
  );
}
