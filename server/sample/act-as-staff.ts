/*
 * Lets sample code call the application's procedures as a chosen staff member at a chosen time.
 * The account is looked up at each use, and `gymCall` ties the call to the gym.
 */
import { gymCall } from "@/server/calls/call";
import type { Seed } from "@/server/calls/gym-seed";
import { staffCalls } from "@/server/calls/staff-calls";
import { families } from "@/server/families";
import { accounts } from "@/server/records/accounts";
import type { Records } from "@/server/store/records";

const procedures = Object.fromEntries(families.map((family) => [family.key, family.procedures]));

/** Lets the staff of a gym work in it while its records are made up. */
export function actAsStaff(records: Records, gymId: string): Seed["as"] {
  return ({ accountId }, now) => {
    const account = records.need(accounts, accountId, "This account was not found.");
    return staffCalls(gymCall({ records, account, now, offersGoogle: false, createGym: notHere, fileUrl: notHere }, gymId), procedures);
  };
}

/**
 * Throws, so a sample that comes to need a new gym or a file address fails at once.
 */
function notHere(): never {
  throw new Error("No sample needs this.");
}
