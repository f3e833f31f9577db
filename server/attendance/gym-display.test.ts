/*
 * Tests opening, renewing and closing a gym display against the sample gym's server. Time moves
 * only where a test calls at(). Each test gets a new branch from desk, so a display left open by
 * one does not block the next, and deskOf puts a second person at the same branch. The last test
 * ends the access of the reception, with whom the earlier two sign in.
 */
import { randomUUID } from "node:crypto";
import { owner, server } from "@/server/testing/sample-gym";

const START = Date.parse("2031-03-10T06:30:00.000Z");

/**
 * Counts from START, not from the previous call: at(600) after at(119) is ten minutes past START.
 */
const at = (seconds: number) => server.service.clock.set(new Date(START + seconds * 1000).toISOString());

/** Somebody of the staff at a branch that nobody else uses. */
async function desk(email: string) {
  const { branch } = await owner.api.branches.create({ name: randomUUID() });
  return deskOf(email, branch.id);
}

function deskOf(email: string, branchId: string) {
  const { api, assignmentId: expectedAssignmentId } = server.signIn(email);
  return {
    branchId,
    // A fresh key makes each open a new request; passing the same key again tests the repeat.
    open: (requestKey: string = randomUUID()) => api.gymDisplay.open({ branchId, requestKey, expectedAssignmentId }),
    refresh: (displayId: string) => api.gymDisplay.refresh({ displayId, expectedAssignmentId }),
    close: (displayId: string) => api.gymDisplay.close({ displayId, expectedAssignmentId }),
  };
}

const ALREADY_OPEN = { status: 409, data: { error: "gym display already open" } };

test("a branch has one display, whose code is told once and renewed", async () => {
  at(0);
  const { open, refresh, close } = await desk("reception@tovrek.test");
  const opened = await open("first");
  expect(opened).toMatchObject({ display: { status: "open" }, refreshAfterSeconds: 30 });
  // The code lives twice as long as the 30 seconds until its renewal, so a slightly late refresh
  // leaves no gap.
  expect(Date.parse(opened.expiresAt ?? "") - Date.parse(opened.issuedAt ?? "")).toBe(60_000);
  await expect(open()).rejects.toMatchObject(ALREADY_OPEN);

  const { displayId } = opened.display;
  await expect(open("first")).resolves.toMatchObject({ display: { displayId }, token: null, issuedAt: null, expiresAt: null });
  const renewed = await refresh(displayId);
  expect(renewed.token).not.toBe(opened.token);

  // The second close finds the display closed already and gives back what is stored.
  for (let twice = 0; twice < 2; twice++)
    await expect(close(displayId)).resolves.toMatchObject({ display: { closeReason: "closed_by_staff" }, challenge: null });
  await expect(refresh(displayId)).rejects.toMatchObject({ status: 404 });
  await expect(open("first")).rejects.toMatchObject({ status: 409, data: { error: "this gym display has closed" } });
});

test("a display that went silent goes on until somebody opens another", async () => {
  at(0);
  const { branchId, open, refresh } = await desk("reception@tovrek.test");
  const { displayId } = (await open()).display;
  const colleague = deskOf("admin@tovrek.test", branchId);
  // The code ends at 60 and the display lapses only after 60 seconds more, so at 119 it still
  // holds the branch.
  at(119);
  await expect(colleague.open()).rejects.toMatchObject(ALREADY_OPEN);
  at(600);
  // Long past 120, yet this succeeds: silence alone closes nothing. The new code ends at 660,
  // which moves the lapse to 720.
  await refresh(displayId);
  await expect(colleague.open()).rejects.toMatchObject(ALREADY_OPEN);
  // 725 is past 720, so the colleague's open closes the silent display and takes its place.
  at(600 + 125);
  await colleague.open();
  await expect(refresh(displayId)).rejects.toMatchObject({ status: 404 });
});

test("a display ends with the access of whoever opened it", async () => {
  at(0);
  const { branchId, open } = await desk("reception@tovrek.test");
  const { displayId } = (await open()).display;
  await server.trial("access", { email: "reception@tovrek.test", ended: true });
  const colleague = deskOf("admin@tovrek.test", branchId);
  // The colleague's own access is intact; the refusal comes from the opener's having ended. The
  // open below needs no waiting time for the same reason.
  await expect(colleague.refresh(displayId)).rejects.toMatchObject({ status: 404 });
  await expect(colleague.open()).resolves.toMatchObject({ display: { status: "open" } });
});
