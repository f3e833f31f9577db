/*
 * Sends the plain REST calls over HTTP to the sample gym's server and checks who may accept the
 * terms, ask for a block or invite staff. The requests share one helper, which signs in and puts
 * the gym's id into the path. What the answers don't show is looked up through the server's trial
 * calls.
 */
import { owner, server } from "@/server/testing/sample-gym";

/**
 * A null email sends no cookie, so the call is anonymous. Any body, even an empty object, makes it
 * a POST; without one it is a GET.
 */
async function call(email: string | null, path: string, body?: object) {
  const cookie: Record<string, string> = email ? { cookie: server.signIn(email).cookie } : {};
  const { gymId } = owner;
  const response = await fetch(`${server.origin}/api/v1/${path.replace("{gym}", encodeURIComponent(gymId))}`, {
    method: body ? "POST" : "GET",
    headers: { "expo-origin": "tovrek://", "content-type": "application/json", ...cookie },
    body: body && JSON.stringify(body),
  });
  return { status: response.status, body: await response.json() };
}

const OWNER = "owner@tovrek.test";

test("the terms are accepted by whoever is signed in, as often as they like", async () => {
  expect((await call(null, "legal-acceptance", {})).status).toBe(401);
  for (const body of [{}, {}, { businessId: server.signIn(OWNER).gymId }]) expect((await call("new@tovrek.test", "legal-acceptance", body)).status).toBe(200);
  // Three accepted calls leave three records: repeats aren't merged, and the anonymous call before
  // them stored nothing.
  expect(await server.trial("records?kind=legalAcceptances")).toHaveLength(3);
});

test("only the owner asks the operator to block or unblock the gym", async () => {
  expect((await call(OWNER, "businesses/{gym}/owner-requests", { requestType: "gym_block", note: "" })).status).toBe(200);
  expect((await call(OWNER, "businesses/{gym}/owner-requests/unblock", { note: "Open again" })).status).toBe(200);
  expect((await call(OWNER, "businesses/{gym}/owner-requests", { requestType: "gym_sell", note: "" })).status).toBe(400);
  expect((await call("admin@tovrek.test", "businesses/{gym}/owner-requests")).status).toBe(403);
  const { body: requests } = await call(OWNER, "businesses/{gym}/owner-requests");
  // The newest comes first, so the unblocking sent second stands before the block.
  expect(requests.slice(0, 2)).toEqual([
    { id: expect.any(String), submittedAt: expect.any(String), requestType: "gym_unblock", note: "Open again", status: "pending" },
    { id: expect.any(String), submittedAt: expect.any(String), requestType: "gym_block", note: "", status: "pending" },
  ]);
});

// The owner may invite both roles, an admin only the reception, and the reception nobody.
test.each([
  { inviter: OWNER, role: "admin", status: 200 },
  { inviter: "admin@tovrek.test", role: "reception", status: 200 },
  { inviter: "admin@tovrek.test", role: "admin", status: 403 },
  { inviter: "reception@tovrek.test", role: "reception", status: 403 },
  { inviter: OWNER, role: "owner", status: 400 },
  // They could not accept it.
  { inviter: OWNER, email: "reception@tovrek.test", role: "admin", status: 400 },
])("$inviter inviting $email as $role gets $status", async ({ inviter, email = "Asha@Example.com", role, status }) => {
  const answer = await call(inviter, "businesses/{gym}/invitations", { email, role });
  expect(answer.status).toBe(status);
  // The default address goes out with capitals and comes back in lower case.
  if (status === 200) expect(answer.body).toEqual({ status: "invited", email: "asha@example.com", role });
});

test("the latest invitation of an address lets its reader in, once and for seven days", async () => {
  const email = "new@tovrek.test";
  const invite = (role: string) => call(OWNER, "businesses/{gym}/invitations", { email, role });
  await invite("admin");
  // This replaces the admin invitation, so the membership checked at the end has the role
  // "reception".
  await invite("reception");
  const { clock } = server.service;
  // Eight days exceed the seven that an invitation lasts. Expiry doesn't remove it, so the same
  // invitation can be accepted once the clock is set back.
  clock.set(new Date(Date.now() + 8 * 86_400_000).toISOString());
  await expect(server.trial("invitation", { email })).rejects.toThrow("no invitation");
  clock.set(null);

  await server.trial("invitation", { email });
  await expect(server.trial("invitation", { email })).rejects.toThrow("no invitation");
  const { base } = server.signIn(email);
  expect(await base.me()).toMatchObject({ memberships: [{ role: "reception" }] });
  expect(await base.onboarding()).toMatchObject({ onboardingCompleted: true });
  expect(await server.trial("records?kind=staffNotifications")).toEqual(expect.arrayContaining([expect.objectContaining({ kind: "staff_joined" })]));
});
