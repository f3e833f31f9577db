import type { LocalMember, LocalPeriod } from "@/data/local/readers";
import { memberStatusLabels, periodStatusLabel } from "@/features/members/member-labels";
import type { StatusTone } from "@/ui/theme/theme";

type Chip = { label: string; tone: StatusTone };

const SOON_DAYS = 7;
const DAY_MS = 86_400_000;

/** What the desk must see before it checks somebody in. The first period is the one that started last. */
export function heroChips(status: LocalMember["status"], [newest]: readonly LocalPeriod[], now: Date): Chip[] {
  const chips: Chip[] = [{ label: memberStatusLabels[status] ?? status, tone: status === "active" ? "success" : "neutral" }];
  if (newest?.planLabel) chips.push({ label: newest.planLabel, tone: "neutral" });
  if (newest?.status === "ended") chips.push({ label: periodStatusLabel(newest.status), tone: "danger" });
  if (newest?.status === "current" && endsSoon(newest.lastValidDate, now)) chips.push({ label: "Expires soon", tone: "warning" });
  return chips;
}

/** By the phone's own midnight, also when the day has passed. */
function endsSoon(lastValidDate: string, now: Date): boolean {
  const midnight = new Date(`${lastValidDate}T00:00:00`).getTime();
  return Math.ceil((midnight - now.getTime()) / DAY_MS) <= SOON_DAYS;
}
