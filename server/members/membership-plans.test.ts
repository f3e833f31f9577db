/*
 * Checks through the owner and admin clients how plans are saved, listed and restricted to
 * branches, and who may change them. Saving adds a revision to a plan, so the tests compare the
 * list, which shows the latest revision, with the history, which shows the earlier ones too. The
 * branch plan switch belongs to the whole gym, so the test that turns it off turns it on again at
 * the end.
 */
import { randomUUID } from "node:crypto";
import { branches } from "@/server/records/gyms";
import { admin, owner, server } from "@/server/testing/sample-gym";

/**
 * A function, so that each call has a fresh requestKey. Sending one result twice repeats a
 * request; calling this again makes a new one.
 */
const monthly = () => ({ planKind: "monthly" as const, label: "Mornings", offered: true, priceMinor: 90_000, requestKey: randomUUID() });

test("a new plan is in the catalogue once, whatever the number of requests, and keeps its earlier prices", async () => {
  const input = monthly();
  const first = await owner.api.membershipPlans.save(input);
  expect(await owner.api.membershipPlans.save(input)).toEqual(first);
  // planId already settles the duration, so planKind is dropped. The new key makes this a change
  // rather than a repeat.
  const { planKind: _, ...change } = { ...monthly(), planId: first.planId, priceMinor: 95_000, reason: "Longer hours" };
  const second = await owner.api.membershipPlans.save(change);
  const { plans } = await admin.api.membershipPlans.list();
  // toMatchObject also compares the length of an array, so a second plan from the repeated request
  // would fail here.
  expect(plans.filter(({ label }) => label === "Mornings")).toMatchObject([{ id: second.id, state: "configured", priceMinor: 95_000, currency: "INR" }]);
  expect(await admin.api.membershipPlans.planHistory({ planId: first.planId })).toEqual({ entries: [second, first] });
});

test("every gym has a plan for each duration, without a price at first", async () => {
  const { base, forGym } = server.signIn("new@tovrek.test");
  const gym = { fullName: "Nila Das", businessName: "Rope & Ring", city: "Oslo", timezone: "Europe/Oslo", currency: "NOK" } as const;
  const { currency, plans } = await forGym((await base.onboardingOwner(gym)).businessId).membershipPlans.list();
  expect([currency, ...plans.map(({ planKind, state }) => `${planKind} ${state}`)]).toEqual([
    "NOK",
    "monthly not_configured",
    "quarterly not_configured",
    "half_yearly not_configured",
    "yearly not_configured",
  ]);
});

test("without branch plans a plan keeps the coverage it has, and no plan gets a new one", async () => {
  const { save, setBranchPlans } = owner.api.membershipPlans;
  // A deactivated branch is used because save has to accept those as well.
  const [branch] = server.records(owner.gymId).where(branches, { status: "deactivated" });
  const selected = { scope: "selected" as const, branchIds: [branch?.id ?? ""] };
  // Saved while branch plans are still on; a new plan with selected branches is refused once they
  // are off.
  const { planId } = await save({ ...monthly(), ...selected });
  const { version } = await setBranchPlans({ enabled: false, requestKey: randomUUID() });
  expect(await save({ ...monthly(), planId, offered: false, ...selected })).toMatchObject({ ...selected, offered: false });
  const refusal = { status: 409, message: expect.stringContaining("branch plans") };
  // The first call changes the coverage of an existing plan. The second sends the same coverage as
  // before but without planId, so there is no earlier revision for it to match.
  await expect(save({ ...monthly(), planId, scope: "home" })).rejects.toMatchObject(refusal);
  await expect(save({ ...monthly(), ...selected })).rejects.toMatchObject(refusal);
  expect(await setBranchPlans({ enabled: true, requestKey: randomUUID() })).toEqual({ enabled: true, version: version + 1 });
});

test("only the owner changes plans and trials", async () => {
  const { memberTrialSettings, membershipPlans } = admin.api;
  const change = { enabled: true, requestKey: randomUUID() };
  for (const call of [() => membershipPlans.save(monthly()), () => membershipPlans.setBranchPlans(change), () => memberTrialSettings.set(change)])
    await expect(call()).rejects.toMatchObject({ status: 403 });
  // Version 0 shows that the refused set above changed nothing. The admin may still read the
  // settings, with canManage false.
  expect(await memberTrialSettings.get()).toEqual({ memberTrialsEnabled: false, version: 0, canManage: false });
  expect(await owner.api.memberTrialSettings.set(change)).toEqual({ enabled: true, version: 1 });
  expect(await owner.api.memberTrialSettings.get()).toEqual({ memberTrialsEnabled: true, version: 1, canManage: true });
});
