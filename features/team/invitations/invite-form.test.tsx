/*
 * Drives the invitation form inside its sheet with a mocked REST call and checks what is sent,
 * what is said and what stays in the field. Only an answer that names both the address and the
 * role counts as a success; the other replies must keep the typed address and leave `onInvited`
 * uncalled. The last test checks the address rule without the form.
 */
import { fireEvent, render, screen } from "@testing-library/react-native";
import { FormSheet } from "@/ui/forms/form-sheet";
import { safeInviteEmail } from "./invitation-rules";
import { InviteForm } from "./invite-form";

const mockRest = jest.fn();
// Jest hoists this call above the `const`, so the wrapper reads `mockRest` only when a request is
// made.
jest.mock("@/api/staff-api", () => ({ staffRest: (...request: unknown[]) => mockRest(...request) }));

const answer = (body: unknown, status = 200) => new Response(JSON.stringify(body), { status });
const UNCONFIRMED = /^The invitation email could not be confirmed\./;

async function openForm() {
  const onInvited = jest.fn();
  // The slash in the business id is there to show that the path escapes it, as `a%2Fb`.
  await render(
    <FormSheet visible title="Invite staff" onClose={() => {}}>
      <InviteForm businessId="a/b" inviterRole="owner" onBusyChange={() => {}} onInvited={onInvited} />
    </FormSheet>,
  );
  const send = async (typed: string) => {
    await fireEvent.changeText(screen.getByLabelText("Invitee email"), typed);
    await fireEvent.press(screen.getByRole("button", { name: "Send invitation" }));
  };
  return { onInvited, send };
}

test("a success is told by the server's own words", async () => {
  const { onInvited, send } = await openForm();
  // Address and role both differ from what the form sends, so the expected text can only come from
  // the answer.
  mockRest.mockResolvedValue(answer({ status: "invited", email: "asha.k@example.com", role: "reception" }));
  await send(" Asha@Example.com ");
  const text = "Invited asha.k@example.com as Reception. The link is single-use.";
  expect(await screen.findByText(text)).toBeTruthy();
  expect(onInvited).toHaveBeenCalledWith(text);
  const [path, request] = mockRest.mock.calls[0];
  // The address goes out trimmed and in lower case, and the role is "admin" without anyone having
  // picked it.
  expect([path, request.method, request.body]).toEqual(["/api/v1/businesses/a%2Fb/invitations", "POST", '{"email":"asha@example.com","role":"admin"}']);
  expect(screen.getByLabelText("Invitee email").props.value).toBe("");
});

// The first reply has status 200 but no role, so it confirms nothing. Replies are functions
// because a rejected promise made in the table would go unhandled before its test runs.
test.each([
  { given: "an answer that confirms nothing", reply: () => Promise.resolve(answer({ status: "invited", email: "a@b.c" })), copy: UNCONFIRMED },
  { given: "no answer", reply: () => Promise.reject(new Error("no answer")), copy: UNCONFIRMED },
  { given: "a server error", reply: () => Promise.resolve(answer({}, 503)), copy: UNCONFIRMED },
  { given: "a lost session", reply: () => Promise.resolve(answer({}, 401)), copy: "Your session ended. Sign in again to invite." },
  { given: "too many at once", reply: () => Promise.resolve(answer({}, 429)), copy: /^Too many invitations were sent just now\./ },
])("$given is no success, and the address stays", async ({ reply, copy }) => {
  const { onInvited, send } = await openForm();
  mockRest.mockImplementation(reply);
  await send("asha@example.com");
  expect(await screen.findByText(copy)).toBeTruthy();
  expect(onInvited).not.toHaveBeenCalled();
  expect(screen.getByLabelText("Invitee email").props.value).toBe("asha@example.com");
});

test("an address has one at sign, a dot after it and no blank within", () => {
  const long = `${"a".repeat(243)}@example.com`;
  expect([" A@B.co ", "a b@c.de", "a@b@c.de", "a@b", "@b.co", long].map(safeInviteEmail)).toEqual(["a@b.co", null, null, null, null, null]);
  expect(safeInviteEmail(long.slice(1))).toHaveLength(254);
});
