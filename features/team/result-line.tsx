/*
 * Sets a toned pill beside the text of one outcome and adds the detail after a dash; a null,
 * absent or empty detail leaves the text alone, with no dangling dash.
 */
import { Pill } from "@/ui/blocks/status-chip";
import { Share, WrapRow } from "@/ui/blocks/wrap-row";
import { ThemedText } from "@/ui/text/themed-text";
import type { StatusTone } from "@/ui/theme/theme";

type ResultLineProps = { label: string; tone: StatusTone; text: string; detail?: string | null };

/** What became of one call of a run. */
export function ResultLine({ label, tone, text, detail }: ResultLineProps) {
  return (
    <WrapRow align="center">
      <Pill label={label} tone={tone} />
      <Share least={180}>
        <ThemedText kind="label">{detail ? `${text} — ${detail}` : text}</ThemedText>
      </Share>
    </WrapRow>
  );
}
