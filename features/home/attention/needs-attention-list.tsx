import { useRouter } from "expo-router";
import { useLayoutEffect, useState } from "react";
import { readScopeForBusiness } from "@/data/outbox/outbox-db";
import { RouteScopeGuard } from "@/features/frame/route-scope-guard";
import { TextPanel } from "@/features/frame/text-panel";
import { ActionButton } from "@/ui/blocks/action-button";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { useAsync } from "@/ui/loading/use-async";
import { AttentionColumn } from "./attention-column";
import { NeedsAttentionBody } from "./needs-attention-body";

/** Works on this phone's copy of the gym, under the account that the copy belongs to. Give it the gym as its key. */
export function NeedsAttentionList({ businessId }: { businessId: string }) {
  const router = useRouter();
  const scope = useAsync(() => readScopeForBusiness(businessId), []);
  const [isOpen, setOpen] = useState(false);
  const accountId = scope.status === "ready" ? scope.data?.accountId : null;
  if (accountId && isOpen) return <NeedsAttentionBody accountId={accountId} businessId={businessId} />;
  return (
    <AttentionColumn>
      {scope.status === "loading" ? (
        <LoadingBlock what="unsent saves" />
      ) : accountId ? (
        <RouteScopeGuard accountId={accountId} businessId={businessId}>
          <Opened onOpen={() => setOpen(true)} />
        </RouteScopeGuard>
      ) : (
        <TextPanel title="No offline copy" text="This phone has no saved copy for this gym yet. Sync once online before reviewing unsent saves.">
          <ActionButton label="Back to live staff home" onPress={() => router.dismissTo("/staff/live")} />
        </TextPanel>
      )}
    </AttentionColumn>
  );
}

/** Drawn once the guard lets the gym open. The list then takes the column's place, since it scrolls by itself. */
function Opened({ onOpen }: { onOpen: () => void }) {
  useLayoutEffect(onOpen, [onOpen]);
  return null;
}
