/*
 * Answers the calls that create, find, change, archive and invite members. List and search sort
 * candidates by member number and hand them to firstMatching, which applies the filters and stops
 * once it has enough. Changes read the stored member, put a new version of it and answer through
 * memberAnswer, while moves between branches go through moveMember. Referrals and invitations are
 * kept apart from the member, under the member's id.
 */
import { randomUUID } from "node:crypto";
import type { MemberStatus, MembershipFilter } from "@/contracts/members/member-values";
import { type GymCall, isDeskStaff, isOwnerOrAdmin } from "@/server/calls/call";
import { family } from "@/server/calls/family";
import { branches } from "@/server/records/gyms";
import { type Member, members } from "@/server/records/members/member";
import { memberInvitations } from "@/server/records/members/member-invitations";
import { isTakenNumber, nextMemberNumber } from "@/server/records/members/member-numbers";
import { memberReferrals } from "@/server/records/members/member-referrals";
import { moveMember } from "@/server/records/members/move-member";
import { refuse } from "@/server/store/refusal";
import { memberAnswer, memberListItem } from "./member-answers";
import { changeReferral, referralAnswer } from "./member-referral";

const SEARCH_MAX = 25;
const INVITATION_DAYS = 7;

export const membersFamily = family("members", {
  create: {
    allow: isDeskStaff,
    key: { field: "requestKey" },
    run: ({ records, gym, now }, { requestKey: _, memberNumber, ...typed }) => {
      const { homeBranchId } = typed;
      // A 404 would not tell the form which field is at fault.
      if (homeBranchId !== undefined && records.get(branches, homeBranchId)?.status !== "active") refuse(400, "the home branch is not an active branch");
      // Only a typed number needs this check; one that is left out is drawn below.
      if (memberNumber !== undefined && isTakenNumber(records, memberNumber)) refuse(409, "member number is already taken");
      const own = { id: randomUUID(), memberNumber: memberNumber ?? nextMemberNumber(records, gym.id), status: "active" as const };
      const times = { createdAt: now, updatedAt: now, archivings: [] };
      // The order of the spreads matters: typed values replace the null defaults, and the id,
      // number, status and times come last so that input cannot set them.
      return memberAnswer(records.put(members, { phone: null, email: null, homeBranchId: null, ...typed, ...own, ...times }));
    },
  },

  get: { run: ({ records }, { memberId }) => memberAnswer(records.need(members, memberId, "member not found")) },

  list: {
    run: (call, { cursor, limit, ...filters }) => {
      // The cursor is the id of the last member shown. Its record is needed for the place in the
      // order, so an id that is no longer found cannot be continued from.
      const last = cursor === undefined ? undefined : (call.records.get(members, cursor) ?? refuse(400, "the list has changed; load it again"));
      // Strictly after the last one, so that member is not given twice.
      const following = inNumberOrder(call.records.all(members).filter((member) => last === undefined || compareNumbers(last, member) < 0));
      // One more than asked for tells whether another page follows. With a limit of 50 and 51
      // found, 50 are returned, the cursor is the id of the 50th, and the 51st opens the next
      // page.
      const page = firstMatching(call, following, { filters, count: limit + 1 });
      return { members: page.slice(0, limit), nextCursor: page.length > limit ? (page[limit - 1]?.id ?? null) : null };
    },
  },

  search: {
    run: (call, { query, ...filters }) => {
      const found = inNumberOrder(call.records.all(members).filter(matches(query)));
      // Both halves keep the order by number. A member found by name or phone would otherwise
      // stand before the one whose number was typed.
      const exactFirst = [...found.filter(({ memberNumber }) => memberNumber === query), ...found.filter(({ memberNumber }) => memberNumber !== query)];
      return { members: firstMatching(call, exactFirst, { filters, count: SEARCH_MAX }) };
    },
  },

  update: {
    allow: isDeskStaff,
    run: ({ records, now }, { memberId, ...changes }) => {
      const member = records.need(members, memberId, "member not found");
      // A null among the changes overwrites the stored value, and a key that is left out does not.
      return memberAnswer(records.put(members, { ...member, ...changes, updatedAt: now }));
    },
  },

  changeHomeBranch: {
    allow: isOwnerOrAdmin,
    run: ({ records, now, today }, { memberId, homeBranchId }) => {
      const member = records.need(members, memberId, "member not found");
      // An unknown branch is refused by need and a closed one by the status; null leaves the
      // member without a home branch.
      if (homeBranchId !== null && records.need(branches, homeBranchId, "branch not found").status !== "active") refuse(409, "the branch is deactivated");
      return memberAnswer(moveMember(records, member, { homeBranchId, now, today }));
    },
  },

  archive: {
    allow: isDeskStaff,
    run: ({ records, now }, { memberId }) => {
      const member = records.need(members, memberId, "member not found");
      // Archiving again would add a second open entry to the history.
      if (member.status === "archived") return memberAnswer(member);
      const archivings = [...member.archivings, { archivedAt: now, restoredAt: null }];
      return memberAnswer(records.put(members, { ...member, status: "archived", updatedAt: now, archivings }));
    },
  },

  restore: {
    allow: isDeskStaff,
    run: ({ records, now, today }, { memberId }) => {
      const member = records.need(members, memberId, "member not found");
      if (member.status === "active") return memberAnswer(member);
      // Closes the open entry only; those restored earlier keep their time.
      const archivings = member.archivings.map((archiving) => ({ ...archiving, restoredAt: archiving.restoredAt ?? now }));
      const restored = records.put(members, { ...member, status: "active", updatedAt: now, archivings });
      // A closed branch has no members on roll.
      const isHomeClosed = records.get(branches, member.homeBranchId)?.status === "deactivated";
      // Moves the restored version, as the one read at the start still says archived.
      return memberAnswer(isHomeClosed ? moveMember(records, restored, { homeBranchId: null, now, today }) : restored);
    },
  },

  referral: {
    run: ({ records }, { memberId }) => {
      records.need(members, memberId, "member not found");
      const referral = records.get(memberReferrals, memberId);
      return { referral: referral ? referralAnswer(records, referral) : null };
    },
  },

  setReferral: {
    allow: isOwnerOrAdmin,
    run: (call, change) => ({ referral: referralAnswer(call.records, changeReferral(call, change)) }),
  },

  sendInvitation: {
    allow: isDeskStaff,
    run: ({ records, now }, { memberId }) => {
      const { status, email } = records.need(members, memberId, "member not found");
      // Read before the put below, which replaces it under the same id.
      const earlier = records.get(memberInvitations, memberId);
      // Archived comes first, so a member who also lacks an address is told about the archiving.
      if (status === "archived") refuse(409, "the member is archived");
      if (earlier?.acceptedAt) refuse(409, "the member is already linked to an account");
      if (email === null) refuse(409, "the member has no usable email address");
      // Seven times 24 hours, 604,800,000 ms after now.
      const expiresAt = new Date(Date.parse(now) + INVITATION_DAYS * 86_400_000).toISOString();
      records.put(memberInvitations, { id: memberId, email, sentAt: now, expiresAt, acceptedAt: null });
      // Also true when the earlier invitation had already run out, as its expiry is not looked at.
      return { status: "invited", memberId, expiresAt, replacedPrevious: earlier !== undefined };
    },
  },
});

type Filters = { homeBranchId?: string; status?: MemberStatus; membership?: MembershipFilter };

/** The membership of a member costs a look at the periods, so it is found out only for as many as are asked for. */
function firstMatching({ records, today }: GymCall, candidates: readonly Member[], { filters, count }: { filters: Filters; count: number }) {
  const found: ReturnType<typeof memberListItem>[] = [];
  for (const member of candidates) {
    // Checked before the next member is looked at, so a full result costs no further lookups.
    if (found.length === count) break;
    // The stored fields are tested first, so members they rule out never reach the lookup of
    // periods.
    if (filters.status !== undefined && member.status !== filters.status) continue;
    if (filters.homeBranchId !== undefined && member.homeBranchId !== filters.homeBranchId) continue;
    const item = memberListItem(records, member, today);
    const { state, expiringSoon } = item.membership;
    // Expiring soon is a flag beside the state and not a state itself, so it needs its own test;
    // the other filters are compared with the state.
    if (filters.membership === undefined || (filters.membership === "expiring_soon" ? expiringSoon : state === filters.membership)) found.push(item);
  }
  return found;
}

/**
 * Sorts in place, which is fine for its two callers because filter has just made them a new array.
 */
const inNumberOrder = (list: Member[]) => list.sort(compareNumbers);

/**
 * Numbers are compared as text: 0999 comes before 1000, but 133 comes after 0135. Equal numbers
 * fall back to the id, so that paging has one fixed order to continue in.
 */
function compareNumbers(a: Member, b: Member): number {
  if (a.memberNumber !== b.memberNumber) return a.memberNumber < b.memberNumber ? -1 : 1;
  return a.id < b.id ? -1 : Number(a.id > b.id);
}

/** The exact number, or the start of any word of the name, of the phone number or of the address. */
function matches(query: string): (member: Member) => boolean {
  // Names and addresses are compared with the lower-case query, numbers and phones with the query
  // as typed. The blank before the query stands for the start of a later word: "quer" finds
  // Zubeida Quereshi, "ubeida" does not.
  const start = query.toLowerCase();
  return ({ memberNumber, displayName, phone, email }) =>
    memberNumber === query ||
    phone?.startsWith(query) ||
    email?.startsWith(start) ||
    displayName.toLowerCase().startsWith(start) ||
    displayName.toLowerCase().includes(` ${start}`);
}
