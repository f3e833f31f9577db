/*
 * Lists the key figures of the day, each leading to its own list where it has a link. As with the
 * follow-ups, the cards are built twice: from the answers so far, and with usual money, whose
 * result sets the order and the places. A money card that is neither there nor expected leaves no
 * gap.
 */
import type { HomeSummary } from "@/features/home/today/derive-local-home-summary";
import { Panel } from "@/ui/blocks/panel";
import { Note } from "@/ui/text/note";
import { FigurePlace, FigureRow, FigureRows } from "./figure-row";
import { USUAL_MONEY } from "./money-cards";
import { type KpiCard, type KpiId, type MoneyInputs, overviewKpiCards } from "./overview-cards";
import type { OverviewLink } from "./overview-link";

type KeyFiguresProps = { summary: HomeSummary; money: MoneyInputs; expected: readonly KpiId[]; onOpen: (link: OverviewLink) => void };

/** Each figure that is still on its way has its place already, so that none moves another one. */
export function KeyFigures({ summary, money, expected, onOpen }: KeyFiguresProps) {
  const cards = overviewKpiCards(summary, money);
  // Archived members count too, so the note is kept for a gym that has no member of either kind.
  const hasMembers = summary.members.active + summary.members.archived > 0;
  return (
    <Panel title="Key figures today" info={INFO}>
      {hasMembers ? null : <Note kind="caption" text="No members are recorded for this gym." />}
      <FigureRows>
        {overviewKpiCards(summary, { ...money, ...USUAL_MONEY }).map((usual) => {
          // Until the real card is there, the usual one lends its words to the empty place so that
          // the height fits; its amounts are never shown as figures.
          const card = cards.find(({ id }) => id === usual.id);
          if (card) return <KpiRow key={usual.id} card={card} onOpen={onOpen} />;
          return expected.includes(usual.id) ? <FigurePlace key={usual.id} label={usual.label} value={usual.value} detail={usual.detail} /> : null;
        })}
      </FigureRows>
    </Panel>
  );
}

const INFO = ["Each figure opens the list it counts.", "Money figures appear only if your role may see them."];

/**
 * Takes a final ".0" off, so "12.0" reads "12", while "12.5" and an amount ending in ".00" stay as
 * they are. A card without a link gets no onPress, which makes its row plain text instead of a
 * button.
 */
function KpiRow({ card: { label, value, detail, link }, onOpen }: { card: KpiCard; onOpen: (link: OverviewLink) => void }) {
  return <FigureRow label={label} value={value.replace(/\.0$/, "")} detail={detail} hint={link?.label} onPress={link ? () => onOpen(link) : undefined} />;
}
