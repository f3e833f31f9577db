import type { SaveStatus } from "@/data/saves/send-attempt";
import { Revealed } from "@/ui/blocks/pinned-bar";
import { StatusLine } from "@/ui/blocks/status-line";

/** What became of the last save, at the head of a long list. A failure comes into view; a success leaves the list where it is. */
export function OutcomeLine({ status }: { status: SaveStatus | null }) {
  if (status?.tone !== "danger") return <StatusLine {...status} />;
  return (
    <Revealed>
      <StatusLine {...status} />
    </Revealed>
  );
}
