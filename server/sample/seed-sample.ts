/*
 * Writes the sample accounts and two gyms into the store within one write. Both gyms are created
 * first; seedGym then gives the first its branches, staff, plans and members and returns them as
 * the seed that each entry of STEPS receives in turn. The second gym gets just plans and up to
 * eight members. The accounts and both gyms draw from one random stream, so the order of the calls
 * decides who gets which id, while the steps each have a stream of their own.
 */
import { seedSampleAccess } from "@/server/attendance/sample-access";
import { seedSamplePasses } from "@/server/attendance/sample-passes";
import { seedSampleToday } from "@/server/attendance/sample-today";
import { seedSampleVisits } from "@/server/attendance/sample-visits";
import type { GymSeed, SampleGymSeed } from "@/server/calls/gym-seed";
import { daysAgo } from "@/server/calls/sample-times";
import { SeededRandom } from "@/server/calls/seeded-random";
import type { Service } from "@/server/calls/service";
import { seedCashDrawers } from "@/server/cash/sample-drawers";
import { seedOwnerRequests } from "@/server/gym/sample-owner-requests";
import { seedSampleMeasurements } from "@/server/members/sample-measurements";
import { seedSampleMembers } from "@/server/members/sample-members";
import { seedSampleNotes } from "@/server/members/sample-notes";
import { seedSamplePhotos } from "@/server/members/sample-photos";
import { seedBranchPlans, seedSamplePlans } from "@/server/members/sample-plans";
import { seedReferralsAndInvitations } from "@/server/members/sample-referrals";
import { leavePeriodUnbilled, seedUnbilledPeriods } from "@/server/members/sample-unbilled-periods";
import { scheduleAnnouncement, seedSampleAnnouncements } from "@/server/messages/sample-announcements";
import { seedSampleNotifications, tidyInbox } from "@/server/messages/sample-notifications";
import { seedSampleReminders } from "@/server/messages/sample-reminders";
import { seedGateway } from "@/server/payments/sample-gateway";
import { seedSamplePayments } from "@/server/payments/sample-payments";
import { seedOpeningBalances, seedReceivingAccounts, seedTaxSettings } from "@/server/payments/sample-settings";
import { type Account, accounts } from "@/server/records/accounts";
import { type Branch, branches, gyms } from "@/server/records/gyms";
import { Records } from "@/server/store/records";
import { seedSuppliers } from "@/server/suppliers/sample-suppliers";
import { keepInvitationWaiting, seedSampleStaff } from "@/server/team/sample-staff";
import { createGym } from "./create-gym";
import { sampleLives } from "./live-on";

/**
 * The steps count on from this number: the first draws from 20312, the second from 20313. Changing
 * it changes the sample's ids and choices.
 */
const SEED = 20_311;
const OPENED_DAYS_AGO = 400;

/**
 * What the sample gym gets beyond its people. The order tells: a payment needs its invoice, a reminder somebody who owes, the inbox
 * comes after all that it tells of. Each step draws numbers of its own.
 */
const STEPS: readonly ((seed: SampleGymSeed) => void)[] = [
  seedTaxSettings,
  seedReceivingAccounts,
  seedOpeningBalances,
  seedOwnerRequests,
  seedSampleAccess,
  seedSampleVisits,
  seedSampleToday,
  seedSampleMeasurements,
  seedSampleNotes,
  seedSamplePasses,
  seedSamplePhotos,
  seedReferralsAndInvitations,
  seedSamplePayments,
  seedUnbilledPeriods,
  leavePeriodUnbilled,
  seedGateway,
  seedSampleReminders,
  seedCashDrawers,
  seedSuppliers,
  seedSampleAnnouncements,
  scheduleAnnouncement,
  keepInvitationWaiting,
  seedSampleNotifications,
  tidyInbox,
];

/** Makes the accounts, the sample gym and a small second one. The same seed gives the same gym, moved to the present day. */
export function seedSample({ store, clock }: Pick<Service, "store" | "clock">, memberCount: number): void {
  store.write(() => {
    // Read once, so that both gyms and the steps reckon from the same moment.
    const now = clock.now;
    const random = new SeededRandom(SEED);
    const records = new Records(store, null, false);
    const createdAt = daysAgo(now, OPENED_DAYS_AGO);
    const people = seedAccounts(records, random, createdAt);

    const sample = createGym({
      records,
      owner: people.owner,
      details: {
        businessName: "Harbour Strength Club",
        city: "Kochi",
        branchName: "Marine Drive",
        timezone: "Asia/Kolkata",
        currency: "INR",
        branchPlans: true,
      },
      createdAt,
      now,
      random,
    });
    // Its owner is also handed to seedSampleStaff for the first gym, so that account has to do
    // with both. Created before any members are drawn, this gym's own draws don't shift with
    // memberCount.
    const second = createGym({
      records,
      owner: people.visiting,
      details: { businessName: "Hillside Yoga Room", city: "Munnar", timezone: "Asia/Kolkata", currency: "INR" },
      createdAt,
      now,
      random,
    });
    const seeded = seedGym(sample, people, memberCount);
    // The fresh random replaces the shared one, so a step that draws more numbers leaves the draws
    // of the others alone. The seed hangs on the position, though: a step put in before
    // seedOpeningBalances moves that one from 20314 to 20315, and those after it likewise.
    for (const [index, step] of STEPS.entries()) step({ ...seeded, random: new SeededRandom(SEED + index + 1) });
    sample.records.put(sampleLives, { id: "sample", until: now });
    seedSamplePlans(second);
    seedSampleMembers(second, { count: Math.min(8, memberCount), branchIds: [second.firstBranch.id] });
  });
}

type People = ReturnType<typeof seedAccounts>;

function seedAccounts(records: Records, random: SeededRandom, createdAt: string) {
  // The default applies when the argument is left out; the explicit null for the newcomer stays
  // null, which leaves onboarding not completed.
  const account = (email: string, name: string | null, onboardingCompletedAt: string | null = createdAt): Account =>
    records.put(accounts, {
      id: random.id(),
      email,
      name,
      mobileNumber: null,
      emailVerified: true,
      image: null,
      createdAt,
      updatedAt: createdAt,
      onboardingCompletedAt,
    });
  // Ids are drawn in the order of these properties. An account added in the middle changes the ids
  // of those below it and whatever is drawn from the stream afterwards.
  return {
    owner: account("owner@tovrek.test", "Meera Nair"),
    admin: account("admin@tovrek.test", "Arjun Rao"),
    reception: account("reception@tovrek.test", "Divya Menon"),
    newcomer: account("new@tovrek.test", null, null),
    trainer: account("trainer@tovrek.test", "Joel Mathew"),
    visiting: account("both@tovrek.test", "Kavya Pillai"),
    ended: account("former@tovrek.test", "Sunil Das"),
  };
}

function seedGym(gym: GymSeed, people: People, memberCount: number): SampleGymSeed {
  const { records, random, firstBranch: main } = gym;
  // Copies the first branch and replaces what must differ; any other field keeps the first
  // branch's value. The status follows from the date, so the two agree.
  const branch = (name: string, deactivatedAt: string | null): Branch =>
    records.put(branches, { ...main, id: random.id(), name, status: deactivatedAt ? "deactivated" : "active", deactivatedAt });
  const second = branch("Fort Kochi", null);
  const newest = branch("Vyttila", null);
  // Open for 280 of the gym's 400 days. Like the newest branch, it is not among the branches that
  // members are given.
  const deactivated = branch("Old Market Road", daysAgo(gym.now, 120));

  const staff = seedSampleStaff(gym, people, { main, second });
  seedSamplePlans(gym);
  seedBranchPlans(gym, [main.id, second.id]);
  seedSampleMembers(gym, { count: memberCount, branchIds: [main.id, second.id] });
  // Plans and members have been seeded since gym.gym was read, so the row is fetched again for the
  // steps to see what the store now holds; the older object serves if none is found.
  return { ...gym, gym: records.get(gyms, gym.gym.id) ?? gym.gym, branches: { main, second, newest, deactivated }, staff };
}
