/*
 * Shows the gym's pass changes in the shared notice panel. An action without a label appears under
 * its own code, and a missing actor gets a fixed text, so neither leaves a gap in the row.
 */
import type { ApiClient } from "@/api/staff-api";
import { passActionLabels } from "@/features/attendance/attendance-labels";
import type { StaffRole } from "@/features/frame/role-rights";
import { formatDateTime } from "@/ui/text/display-dates";
import { attendanceCapabilities } from "./attendance-rights";
import { passNotices } from "./notice-pages";
import { NoticePanel } from "./notice-panel";

/** The same zone for every gym. */
export function formatPassInstant(instant: string): string {
  // An instant that does not parse gives NaN and is answered with a word, so it never reaches the
  // formatter.
  return Number.isNaN(Date.parse(instant)) ? "Unavailable" : formatDateTime(instant, "Asia/Kolkata");
}

/** Every change of a member pass, for owners and administrators. */
export function PassNotices({ api, role }: { api: ApiClient; role: StaffRole }) {
  // Returning before the panel is built also keeps its read from starting, so other roles cause no
  // request.
  if (!attendanceCapabilities(role).seePassNotices) return null;
  return (
    <NoticePanel
      title="Pass notices"
      info={["Pass changes are visible to owners and administrators.", "A record only — nobody is emailed."]}
      intro="Every pass change in this gym, newest first."
      what="pass notices"
      empty="No pass changes yet."
      listKey="passes"
      load={passNotices(api)}
      idOf={({ id }) => id}
      linesOf={({ memberDisplayName, memberNumber, action, actorDisplayName, createdAt }) => [
        `${memberDisplayName} (${memberNumber}) · ${passActionLabels[action] ?? action}`,
        `${actorDisplayName ?? "Staff (unresolvable)"} · ${formatPassInstant(createdAt)}`,
      ]}
    />
  );
}
