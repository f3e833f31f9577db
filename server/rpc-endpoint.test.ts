/*
 * Sends real HTTP requests to the sample gym's server and checks how they are refused, then asks
 * the permission functions directly. By default `send` makes a good request with the admin's
 * cookie, and a table row changes what its rule is about.
 */
import { randomUUID } from "node:crypto";
import { holdsRight, mayUse } from "@/server/calls/call";
import { staffAssignments, staffGrants } from "@/server/records/team/staff";
import { admin, server } from "@/server/testing/sample-gym";

/**
 * Left out, `gym` means the admin's own gym; null leaves the header away. `data` is the raw body
 * of a POST, so it can be broken JSON.
 */
type Sent = { method?: "GET" | "POST"; gym?: string | null; signedIn?: boolean; origin?: boolean; data?: string };

async function send(path: string, { method = "GET", gym, signedIn = true, origin = true, data }: Sent) {
  const { cookie, gymId } = admin;
  const headers = new Headers(method === "POST" ? { "content-type": "application/json" } : {});
  if (signedIn) headers.set("cookie", cookie);
  if (origin) headers.set("expo-origin", "tovrek://");
  if (gym !== null) headers.set("x-tovrek-business-id", gym ?? gymId);
  // A POST without `data` sends an empty object, and a GET sends no body, which fetch would
  // reject.
  const response = await fetch(`${server.origin}/api/v1/rpc/${path}`, { method, headers, body: method === "POST" ? (data ?? "{}") : undefined });
  return { status: response.status, body: await response.json() };
}

// The rows also fix the order of the checks: the first call is unsigned and its body is no JSON,
// and still it gets 401 and not a complaint about the body.
test.each([
  { rule: "an unsigned call is 401, whatever it sends", path: "branches/create", sent: { method: "POST", signedIn: false, data: "no JSON" }, status: 401 },
  { rule: "a call without a gym is told so", path: "branches/list", sent: { gym: null }, status: 403, error: "business selection required" },
  { rule: "a pull without a gym is no 403, which would wipe the phone", path: "staffSync/pull", sent: { gym: null }, status: 400 },
  { rule: "another gym is closed to somebody who doesn't work there", path: "branches/list", sent: { gym: randomUUID() }, status: 403 },
  { rule: "POST for a procedure declared GET is refused", path: "branches/list", sent: { method: "POST" }, status: 405 },
  { rule: "GET for any other procedure is refused", path: "branches/create", sent: {}, status: 405 },
  { rule: "an unknown procedure is 404", path: "branches/burn", sent: {}, status: 404 },
  { rule: "an address that is no text is 404 too", path: "branches/%E0%A4%A", sent: {}, status: 404 },
  { rule: "a procedure that is declared and not offered is 404, whatever the gym", path: "linkedMembers", sent: { gym: null }, status: 404 },
  { rule: "a page of somebody else cannot send the application's header", path: "me", sent: { origin: false }, status: 400 },
] satisfies { rule: string; path: string; sent: Sent; status: number; error?: string }[])("$rule", async ({ path, sent, status, error }) => {
  const answer = await send(path, sent);
  expect(answer.status).toBe(status);
  // Refusals made before the library's handler and those made behind it have to look the same to
  // the client.
  expect(answer.body.json).toMatchObject({ defined: false, status, code: expect.any(String), message: expect.any(String) });
  if (error) expect(answer.body.json.data.error).toBe(error);
});

test("an address longer than all headers usually are is read", async () => {
  // Each é becomes six characters, %C3%A9, so the address has over 18,000 of them, more than the
  // 16 KiB that Node allows for all headers by default.
  const answer = await send(`me?data=${encodeURIComponent(JSON.stringify({ json: "é".repeat(3000) }))}`, {});
  expect(answer.status).toBe(200);
});

test("a right holds at its branch or everywhere, within the role's tier, until it is revoked; the owner has all", () => {
  const records = server.records(server.signIn("owner@tovrek.test").gymId);
  const [owner] = records.all(staffAssignments);
  if (!owner) throw new Error("The sample gym has no owner.");
  server.service.store.write(() => {
    const person = (id: string, role: string) => records.put(staffAssignments, { ...owner, id, role });
    // With `branchId` null the grant holds at every branch; with `revokedAt` set it no longer
    // holds.
    const grant = (assignmentId: string, capability: string, branchId: string | null, revokedAt: string | null = null) =>
      records.put(staffGrants, {
        id: randomUUID(),
        assignmentId,
        capability,
        branchId,
        grantedByAssignmentId: owner.id,
        grantedAt: "",
        revokedByAssignmentId: null,
        revokedAt,
      });
    const desk = person("desk", "reception");
    grant("desk", "attendance.correct", "here");
    grant("desk", "attendance.check_out", null);
    grant("desk", "attendance.retrospective", null, "2031-03-01T04:30:00Z");
    // Granted, yet of no use: the role of reception doesn't reach this capability, so it is
    // refused below.
    grant("desk", "branch.checkin_settings.manage", null);
    const may = (capability: string, branch: string | null) => mayUse(records, desk, capability, branch);
    // Null asks for the right everywhere, which a grant for "here" alone doesn't give.
    expect([may("attendance.correct", "here"), may("attendance.correct", "there"), may("attendance.correct", null)]).toEqual([true, false, false]);
    expect([may("attendance.check_out", "there"), may("attendance.check_out", null)]).toEqual([true, true]);
    expect([may("attendance.retrospective", "here"), may("branch.checkin_settings.manage", "here")]).toEqual([false, false]);
    // No grant was put for the owner here; the role is enough.
    expect([mayUse(records, owner, "attendance.correct", null), holdsRight(records, owner, "finance.payment.confirm", null)]).toEqual([true, true]);
    expect(holdsRight(records, desk, "finance.payment.confirm", "here")).toBe(false);
  });
});
