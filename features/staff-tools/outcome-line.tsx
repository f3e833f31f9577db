import { Revealed } from "@/ui/blocks/pinned-bar";
import { StatusLine } from "@/ui/blocks/status-line";

export type Outcome = { text: string; failed: boolean };

/** What became of the last save, at the head of a long list. A failure comes into view; a success leaves the list where it is. */
export function OutcomeLine({ outcome }: { outcome: Outcome | null }) {
  if (!outcome?.failed) return <StatusLine message={outcome?.text} />;
  return (
    <Revealed>
      <StatusLine tone="danger" message={outcome.text} />
    </Revealed>
  );
}
