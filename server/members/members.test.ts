/*
 * Exercises the members calls over a test server with 130 seeded members, signed in as owner,
 * reception and trainer. The server and its records are shared by all tests: the first one relies
 * on no member having been added yet, and later ones allow for members that earlier ones left
 * behind. Refusals are checked by status and words, and for creation also by the form field they
 * are mapped to.
 */
import { randomUUID } from "node:crypto";
import { mapMemberCreateFailure } from "@/features/front-desk/add-member/create-rules";
import { branches } from "@/server/records/gyms";
import { type SignedIn, startTestServer, type TestServer } from "@/server/testing/test-server";

let server: TestServer;
let owner: SignedIn;
let desk: SignedIn;
let trainer: SignedIn;

beforeAll(async () => {
  server = await startTestServer({ members: 130 });
  // The order of the names must match the order of the variables; the cast turns the mapped array
  // into a tuple of three.
  [owner, desk, trainer] = ["owner", "reception", "trainer"].map((name) => server.signIn(`${name}@tovrek.test`)) as [SignedIn, SignedIn, SignedIn];
});
afterAll(() => server.close());

/**
 * Sends no request key, so repeated calls make separate members that share a name.
 */
const create = (values: { memberNumber?: string; email?: string; phone?: string } = {}) =>
  desk.api.members.create({ displayName: "Zubeida Quereshi", ...values });

test("a new member gets the next number, and the same request makes one member only", async () => {
  const input = { displayName: "Rani Paul", requestKey: randomUUID() };
  const made = await desk.api.members.create(input);
  // The seed takes up the numbers to 0130, so 0131 is next.
  expect(made).toMatchObject({ memberNumber: "0131", status: "active", phone: null });
  expect(await desk.api.members.create(input)).toEqual(made);
  // The key stays the same while the name differs, so this is no repeat of the first request.
  await expect(desk.api.members.create({ ...input, displayName: "Rani Pal" })).rejects.toMatchObject({ status: 409, data: { error: "request_key_reused" } });
  // Typed numbers count by their value, however many zeros they start with: after 0132, 133 and
  // 00134 comes 0135.
  for (const memberNumber of ["0132", "133", "00134"]) await create({ memberNumber });
  expect(await create()).toMatchObject({ memberNumber: "0135" });
});

// Each row sends one bad value and gives the server's words with the field where the form must
// show them. closedBranch is no input of the call but a marker, as the id of a closed branch is
// known only once the server runs.
test.each([
  { rule: "a taken number", values: { memberNumber: "0001" }, field: "memberNumber", error: "member number is already taken" },
  { rule: "a branch that is closed", values: { closedBranch: true }, field: "homeBranchId", error: "the home branch is not an active branch" },
  { rule: "a branch that is no id", values: { homeBranchId: "here" }, field: "homeBranchId", error: "Check the home branch." },
  { rule: "a wrong phone number", values: { phone: "call me" }, field: "phone", error: "Enter a valid mobile number." },
  { rule: "a wrong address", values: { email: "call me" }, field: "email", error: "Enter a valid email address." },
  { rule: "a number of blanks", values: { memberNumber: " " }, field: "memberNumber", error: "Check the member number." },
  { rule: "a name of blanks", values: { displayName: " " }, field: "displayName", error: "Check the display name." },
])("the form finds the field at fault for $rule", async ({ values: { closedBranch, ...values }, field, error }) => {
  const [closed] = server.records(desk.gymId).where(branches, { status: "deactivated" });
  // The row's values come after the good name, so the row with a blank name can replace it.
  const input = { displayName: "Rani Paul", ...values, ...(closedBranch && { homeBranchId: closed?.id }) };
  // Turns the refusal into a plain value. Should the call succeed, the member has no data to read
  // and the test fails on the next line.
  const refusal = await desk.api.members.create(input).catch((thrown) => thrown);
  // Compared as a pair, so a failure shows the words and the field together.
  expect([refusal.data.error, mapMemberCreateFailure(refusal)]).toEqual([error, expect.objectContaining({ kind: "field", field })]);
});

test("pages of the list follow the numbers and give every member once", async () => {
  const numbers: string[] = [];
  let cursor: string | undefined;
  // At 50 a page, 130 members or more take at least three rounds; a null cursor ends the loop.
  do {
    const page = await desk.api.members.list({ limit: 50, cursor });
    numbers.push(...page.members.map(({ memberNumber }) => memberNumber));
    cursor = page.nextCursor ?? undefined;
  } while (cursor);
  expect(numbers.length).toBeGreaterThanOrEqual(130);
  // The set drops repeats and the sort puts the numbers in text order, so a member given twice
  // fails as surely as a wrong order. As text, 133 comes after the numbers that start with 0.
  expect(numbers).toEqual([...new Set(numbers)].sort());
});

test("a search puts the exact number first and finds starts of words, of phone numbers and of addresses", async () => {
  const { id, memberNumber } = await create({ phone: "+4420123", email: "Zuq@example.com" });
  const first = async (query: string) => (await desk.api.members.search({ query })).members[0]?.id;
  // This number begins with the searched one and must not take its place at the top.
  await create({ memberNumber: `${memberNumber}5` });
  expect(await first(memberNumber)).toBe(id);
  // Members of the same name from other tests stay active, so searching the archived ones leaves
  // this member alone.
  await desk.api.members.archive({ memberId: id });
  const archived = async (query: string) => (await desk.api.members.search({ query, status: "archived" })).members.map((member) => member.id);
  // The queries cover the first word, a later word in capitals, the phone number and the address.
  // Each goes into the comparison so that a failure names it.
  for (const query of ["zubeida", "QUER", "+4420", "zuq@"]) expect([query, await archived(query)]).toEqual([query, [id]]);
  // The middle of a word is no match.
  expect(await archived("ubeida")).toEqual([]);
});

test("each filter gives the members of that membership", async () => {
  const { list } = owner.api.members;
  const of = async (membership?: "current" | "expiring_soon" | "scheduled" | "ended" | "none") =>
    (await list({ limit: 100, status: "active", membership })).members;
  const expiring = await of("expiring_soon");
  // Needed because every() is true for an empty list, which would let the next check pass with
  // nothing found.
  expect(expiring.length).toBeGreaterThan(0);
  expect(expiring.every(({ membership }) => membership.state === "current" && membership.expiringSoon)).toBe(true);
  // Comparing sets also fails when the list is empty, so no separate count is needed.
  for (const state of ["current", "ended"] as const) expect(new Set((await of(state)).map(({ membership }) => membership.state))).toEqual(new Set([state]));
});

test("null clears a contact field, and what is left out stays", async () => {
  const { id: memberId } = await create({ phone: "+4420999", email: "a@example.com" });
  expect(await desk.api.members.update({ memberId, phone: null })).toMatchObject({ phone: null, email: "a@example.com", displayName: "Zubeida Quereshi" });
});

test("a referral keeps what is left out, has one referrer, and goes when its referrer alone is cleared", async () => {
  // Two members of the same name, told apart by their ids.
  const [{ id: memberId }, { id: referrerMemberId, displayName }] = [await create(), await create()];
  const { setReferral, referral } = owner.api.members;
  await setReferral({ memberId, referrerName: "A neighbour", groupLabel: "Street fair" });
  // Naming a member replaces the typed name, while the group label, not sent, stays.
  const { referral: changed } = await setReferral({ memberId, referrerMemberId });
  expect(changed).toMatchObject({ referrerMemberId, referrerMemberName: displayName, referrerName: null, groupLabel: "Street fair" });
  expect(await referral({ memberId })).toEqual({ referral: changed });
  // The referrer is cleared and nothing else is sent, so the label goes with it.
  expect((await setReferral({ memberId, referrerMemberId: null })).referral).toMatchObject({ referrerMemberId: null, groupLabel: null });
  expect(await referral({ memberId })).toEqual({ referral: null });
  await expect(setReferral({ memberId, referrerMemberId: memberId })).rejects.toMatchObject({ status: 400 });
  await expect(setReferral({ memberId, referrerMemberId: randomUUID() })).rejects.toMatchObject({ status: 404 });
});

test("an invitation replaces the one before and needs an active member with an address", async () => {
  const { id: memberId } = await create({ email: "b@example.com" });
  expect(await desk.api.members.sendInvitation({ memberId })).toMatchObject({ status: "invited", replacedPrevious: false });
  expect(await desk.api.members.sendInvitation({ memberId })).toMatchObject({ replacedPrevious: true });
  // Takes the address away so that the next invitation has nowhere to go.
  await desk.api.members.update({ memberId, email: null });
  await expect(desk.api.members.sendInvitation({ memberId })).rejects.toMatchObject({
    status: 409,
    data: { error: expect.stringContaining("no usable email") },
  });
  await desk.api.members.archive({ memberId });
  // The address is still missing here, so the words also show that archiving is checked first.
  await expect(desk.api.members.sendInvitation({ memberId })).rejects.toMatchObject({ status: 409, data: { error: expect.stringContaining("archived") } });
  expect(await desk.api.members.restore({ memberId })).toMatchObject({ status: "active" });
});

test("roles without the right are refused before anything is looked up", async () => {
  // Belongs to no member. A lookup made first would give a 404, so the 403 shows that the role is
  // checked earlier.
  const memberId = randomUUID();
  // Kept as functions so that each call starts when its turn comes and its rejection is awaited at
  // once.
  const refused = [
    () => trainer.api.members.create({ displayName: "Rani" }),
    () => trainer.api.members.archive({ memberId }),
    () => desk.api.members.changeHomeBranch({ memberId, homeBranchId: null }),
    () => desk.api.members.setReferral({ memberId, referrerName: "Rani" }),
  ];
  for (const call of refused) await expect(call()).rejects.toMatchObject({ status: 403 });
});
