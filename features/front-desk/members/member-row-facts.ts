/*
 * Turns one member into the texts and the tone of a list row. membershipOf first fills in a
 * missing membership; caption, date and tone are then chosen from its state, and the spoken text
 * is joined from the results.
 */
import type { LocalMember } from "@/data/local/readers";
import { planLabel } from "@/features/members/member-labels";
import { formatDayShort } from "@/ui/text/display-dates";
import type { TextTone } from "@/ui/text/themed-text";
import { membershipOf } from "./member-segments";

type MemberRowFacts = {
  /** The member number and the plan. */
  detail: string;
  caption: string;
  date: string;
  dateTone: TextTone;
  /** What a screen reader says of the whole row. */
  spoken: string;
};

/** The caption says what the date stands for. */
export function memberRowFacts(member: Pick<LocalMember, "displayName" | "memberNumber" | "status" | "membership">): MemberRowFacts {
  const { state, expiringSoon, planKind, startDate, lastValidDate } = membershipOf(member);
  const caption = captionOf(member.status === "archived", expiringSoon, state);
  // Without a period lastValidDate is null, which comes out as a dash.
  const date = formatDayShort(state === "scheduled" ? startDate : lastValidDate);
  return {
    detail: [member.memberNumber, planKind && planLabel(planKind)].filter(Boolean).join(" · "),
    caption,
    date,
    dateTone: state === "ended" ? "danger" : expiringSoon ? "warning" : "text",
    spoken: [member.displayName, member.memberNumber, caption, date].filter(Boolean).join(", "),
  };
}

/**
 * The first match wins: an archived member whose period has ended reads "Archived", not "Expired",
 * while the tone, which does not look at the archive, is still "danger".
 */
function captionOf(isArchived: boolean, expiringSoon: boolean, state: ReturnType<typeof membershipOf>["state"]): string {
  if (isArchived) return "Archived";
  if (expiringSoon) return "Expires soon";
  if (state === "ended") return "Expired";
  if (state === "scheduled") return "Starts";
  return state === "none" ? "No period" : "Ends";
}
