/*
 * Pins the rules that stand between the add-member form and the server: what the draft check hands
 * on or refuses, which failures let a new member wait on the phone, and where a refusal is shown.
 * The failures are mostly plain objects with a status or a code, because the rules go by such
 * values and not by an error class.
 */
import { isOfflineSaveableCreate, type MemberCreateDraft, mapMemberCreateFailure, memberCreateFieldCopy, validateMemberCreateDraft } from "./create-rules";

/**
 * The name is filled in because an empty one is refused by itself. Each refused case below
 * replaces one field, so that field alone causes the refusal.
 */
const BLANK: MemberCreateDraft = { displayName: "Asha", memberNumber: "", phone: "", email: "", homeBranchId: "" };

test("what was typed goes out trimmed, and blanks are left out", () => {
  const draft = { displayName: " Asha Rao ", memberNumber: " 42 ", phone: " +91 98765-43210 ", email: " Asha@Example.COM ", homeBranchId: " " };
  // The home branch was a single space, which trims to nothing, so its key is absent from the
  // input.
  expect(validateMemberCreateDraft(draft)).toEqual({
    kind: "ready",
    input: { displayName: "Asha Rao", memberNumber: "42", phone: "+91 98765-43210", email: "asha@example.com" },
  });
});

test("all errors come at once", () => {
  // Two spaces leave no name, 33 digits are one more than the limit, and "north" is no UUID. All
  // five fields fail, so the errors must equal the whole copy table.
  const draft = { displayName: "  ", memberNumber: "9".repeat(33), phone: "12345", email: "asha@example", homeBranchId: "north" };
  expect(validateMemberCreateDraft(draft)).toEqual({ kind: "invalid", errors: memberCreateFieldCopy });
});

test.each([
  ["displayName", "a".repeat(121)],
  ["phone", "(98) 765 43210"],
  ["phone", "+91 98765 43210 12345"],
  ["email", "a b@example.com"],
])("%s refuses %j", (field, value) => expect(validateMemberCreateDraft({ ...BLANK, [field]: value })).toMatchObject({ kind: "invalid" }));

describe("whether a new member may wait on this phone", () =>
  test.each([
    ["no answer", new TypeError("Failed to fetch"), true],
    ["a thrown text", "offline", true],
    ["a server error by its other name", { statusCode: 503 }, true],
    ["too many requests", { status: 429, code: "TOO_MANY_REQUESTS" }, true],
    ["a taken number", { status: 409, code: "CONFLICT" }, false],
    ["a value that the server cannot read", { status: 422 }, false],
  ])("after %s", (_case, error, waits) => expect(isOfflineSaveableCreate(error)).toBe(waits)));

// The capitals in "Home Branch: closed" show that case does not matter. Where no field is named,
// the result must be of kind "form" and carry no field.
test.each([
  [{ code: "CONFLICT" }, "memberNumber", "This member number is already in use. Choose another."],
  [{ status: 400, data: { error: "Home Branch: closed" } }, "homeBranchId", memberCreateFieldCopy.homeBranchId],
  [{ status: 400, data: { error: "Enter a valid mobile number." } }, "phone", memberCreateFieldCopy.phone],
  [{ status: 400, data: { error: "Check the member number." } }, "memberNumber", memberCreateFieldCopy.memberNumber],
  [{ status: 400, data: { error: "Check the display name." } }, "displayName", memberCreateFieldCopy.displayName],
  [{ status: 400 }, undefined, "Tovrek did not accept these values. Check the fields."],
  [{ status: 403 }, undefined, "Your current role cannot add members in this gym."],
])("the refusal %j shows at %s: %s", (error, field, message) =>
  expect(mapMemberCreateFailure(error)).toEqual({ kind: field ? "field" : "form", ...(field && { field }), message }),
);
