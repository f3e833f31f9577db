import { tellApart } from "@/features/finance/kit/records/tell-apart";
import { formatDayOf, formatTime } from "@/ui/text/display-dates";
import type { CashSession } from "./cash-records";

/** To choose one of them; two that were closed on the same day are told apart by the time. */
export function sessionChoices(sessions: readonly CashSession[]): { value: string; label: string }[] {
  const endOf = ({ closing, openedAt }: CashSession) => closing?.at ?? openedAt;
  const nameOf = (session: CashSession) => {
    const { branch, currency, state } = session;
    return [branch.name, currency, state === "closed" && `closed ${formatDayOf(endOf(session))}`].filter(Boolean).join(" · ");
  };
  const labelOf = tellApart(sessions, nameOf, (session) => formatTime(endOf(session)));
  return sessions.map((session) => ({ value: session.id, label: labelOf(session) }));
}
