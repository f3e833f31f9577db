/*
 * Makes four accounts, a gym for the owner, and staff assignments for two of the others, all in
 * one store write. Ids come from one random stream with a fixed seed, so the order of the calls
 * decides which record gets which id, while dates are counted back from the clock.
 */
import { families } from "../families";
import { type Account, accounts } from "../records/accounts";
import { Records } from "../records/records";
import { type StaffAssignment, staffAssignments } from "../records/staff";
import type { Service } from "../service";
import { createGym } from "./create-gym";
import { SeededRandom } from "./seeded-random";

const DAY = 86_400_000;

/** Makes the sample gym and its accounts anew. The same seed gives the same gym, moved to the present day. */
export function seedSample({ store, clock }: Service, _memberCount: number): void {
  const random = new SeededRandom(20_311);
  const now = clock.now;
  const createdAt = new Date(clock.time - 400 * DAY).toISOString();
  store.write(() => {
    const records = new Records(store, null, false);
    const account = (email: string, name: string, onboarded = true): Account =>
      records.put(accounts, {
        id: random.id(),
        email,
        name,
        mobileNumber: null,
        emailVerified: true,
        image: null,
        createdAt,
        updatedAt: createdAt,
        onboardingCompletedAt: onboarded ? createdAt : null,
      });
    const owner = account("owner@tovrek.test", "Meera Nair");
    const people = {
      admin: account("admin@tovrek.test", "Arjun Rao"),
      reception: account("reception@tovrek.test", "Divya Menon"),
    };
    // Kept out of people, since each entry there becomes a staff member; this one has an account
    // and no assignment.
    account("new@tovrek.test", "", false);
    const details = { businessName: "Harbour Strength Club", city: "Kochi", branchName: "Marine Drive", timezone: "Asia/Kolkata", currency: "INR" };
    const gym = createGym({ records, owner, details, createdAt, now, random, families });
    // The property names of people are stored as the roles, so renaming one changes the role.
    for (const [role, { id }] of Object.entries(people)) {
      const assignment: StaffAssignment = {
        id: random.id(),
        accountId: id,
        role,
        startsAt: createdAt,
        endedAt: null,
        endedByAssignmentId: null,
        endReason: null,
        homeBranchId: gym.firstBranch.id,
        mayRecordMeasurements: false,
      };
      // Goes through the records that came with the gym, as the outer ones were opened for none.
      gym.records.put(staffAssignments, assignment);
    }
  });
}
