/*
 * Tells an account who it is and where it works, and lets a new owner set up a gym. The last two
 * calls hang together by onboardingCompletedAt: while it is null the gym can be made, and
 * afterwards a further attempt is refused.
 */
import { accountProcedure } from "@/server/calls/family";
import { accounts } from "@/server/records/accounts";
import { activeMemberships } from "@/server/records/team/staff-memberships";
import { refuse } from "@/server/store/refusal";

export const me = accountProcedure("me", {
  run: ({ records, account, now }) => ({
    account: { id: account.id, email: account.email, displayName: account.name },
    memberships: activeMemberships(records, account.id, now).map(({ gym, assignment }) => ({
      business_id: gym.id,
      business_name: gym.name,
      role: assignment.role,
      starts_at: assignment.startsAt,
    })),
  }),
});

export const onboarding = accountProcedure("onboarding", {
  run: ({ account, offersGoogle }) => ({
    providers: { google: offersGoogle, apple: false },
    onboardingCompleted: account.onboardingCompletedAt !== null,
  }),
});

export const onboardingOwner = accountProcedure("onboardingOwner", {
  run: ({ records, account, now, createGym }, input) => {
    // Stands before the first write, so a refused call changes neither the account nor the gyms.
    if (account.onboardingCompletedAt !== null) refuse(409, "onboarding is already complete");
    // The changed copy is both stored and given to createGym, which thus works with the new name.
    const owner = { ...account, name: input.fullName, mobileNumber: input.mobileNumber ?? null, onboardingCompletedAt: now, updatedAt: now };
    records.put(accounts, owner);
    const { gym, firstBranch } = createGym(owner, input);
    return { businessId: gym.id, branchId: firstBranch.id, onboardingCompleted: true, branchPlansEnabled: gym.branchPlansEnabled };
  },
});
