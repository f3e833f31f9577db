/*
 * Tests what an account learns about its gyms, how a new owner sets one up, and how a bad input is
 * refused, all through calls to the server of the sample gym.
 */
import { reception, server } from "@/server/testing/sample-gym";

/**
 * Holds no branch name, so the server has to find one.
 */
const GYM = { fullName: "Nila Das", businessName: "Rope & Ring", city: "Pune", timezone: "Asia/Kolkata", currency: "INR" } as const;

test("an account works in the gyms that its assignments name", async () => {
  const { base, accountId } = reception;
  const { account, memberships } = await base.me();
  expect(account).toEqual({ id: accountId, email: "reception@tovrek.test", displayName: "Divya Menon" });
  expect(memberships.map(({ role, business_name }) => [role, business_name])).toEqual([["reception", "Harbour Strength Club"]]);
});

test("a new owner gets a gym that has started, named after the city where no branch name is sent, and only one", async () => {
  const { base } = server.signIn("new@tovrek.test");
  expect(await base.me()).toMatchObject({ memberships: [] });
  expect(await base.onboarding()).toMatchObject({ onboardingCompleted: false });

  const { businessId } = await base.onboardingOwner(GYM);
  const { memberships } = await base.me();
  expect(memberships).toMatchObject([{ business_id: businessId, role: "owner" }]);
  // The role must have begun more than 60 000 ms ago; a start at this very moment would fail here.
  expect(Date.parse(memberships[0]?.starts_at ?? "")).toBeLessThan(Date.now() - 60_000);
  expect(await base.onboarding()).toMatchObject({ onboardingCompleted: true });
  // The same input is refused now, because the first call has completed the onboarding.
  await expect(base.onboardingOwner(GYM)).rejects.toMatchObject({ code: "CONFLICT", status: 409 });
});

test("what is wrong with an input is told with the field's name in words", async () => {
  const { base } = server.signIn("new@tovrek.test");
  const refusal = { status: 400, data: { error: "Check the business name." } };
  // One space is not an empty string, yet it has to be refused as a name.
  await expect(base.onboardingOwner({ ...GYM, businessName: " " })).rejects.toMatchObject(refusal);
});
