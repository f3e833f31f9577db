import { ActionButton } from "@/ui/blocks/action-button";
import { openScreen } from "./open-screen";
import { TextPanel } from "./text-panel";

/** For an account that no gym lets in, or no longer. The gate leads on as soon as one does, and until then to the sign-out. */
export function NoMembershipPanel({ text }: { text: string }) {
  return (
    <TextPanel title="No gym access" text={text}>
      <ActionButton label="Check again" variant="quiet" onPress={() => void openScreen("/gate")} />
    </TextPanel>
  );
}
