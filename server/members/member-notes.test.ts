/*
 * Runs the member notes calls on a sample gym, as reception and as owner. One member is made
 * beforehand and shared, so notes pile up on it: the first test expects an empty list and would
 * fail after tests that leave notes behind.
 */
import { randomUUID } from "node:crypto";
import { owner, reception } from "@/server/testing/sample-gym";

let memberId: string;
beforeAll(async () => {
  memberId = (await reception.api.members.create({ displayName: "Rani Paul" })).id;
});

/**
 * A fresh request key comes with each call, so two notes count as the same request only when a
 * test sends one object twice.
 */
const note = (values: { body?: string; memberVisible?: boolean; requestKey?: string } = {}) => ({
  memberId,
  body: "Likes tea",
  requestKey: randomUUID(),
  ...values,
});

test("a note keeps all its versions and leaves the list when it is retracted", async () => {
  const { create, revise, retract, list, revisions } = reception.api.memberNotes;
  const input = note();
  const { id: noteId, currentRevision: first } = await create(input);
  expect(await create(input)).toMatchObject({ id: noteId });
  const { currentRevision: second } = await revise({ ...note({ body: "Likes coffee" }), noteId, expectedRevisionId: first.id });
  // Still names the first revision, which the revise has just replaced.
  const stale = { memberId, noteId, expectedRevisionId: first.id, requestKey: randomUUID() };
  await expect(retract(stale)).rejects.toMatchObject({ status: 409, data: { error: "note was changed by another edit" } });
  const { currentRevision: last } = await retract({ ...stale, expectedRevisionId: second.id });
  // The current revision id is needed here, because a stale one is refused earlier and with other
  // words.
  await expect(retract({ ...stale, expectedRevisionId: last.id, requestKey: randomUUID() })).rejects.toMatchObject({
    status: 409,
    data: { error: "note is already retracted" },
  });
  expect(await list({ memberId })).toEqual({ notes: [] });
  expect((await list({ memberId, includeRetracted: true })).notes).toMatchObject([{ id: noteId, currentRevision: { retracted: true } }]);
  // Newest first; the retraction is a revision too, with null as its body.
  expect((await revisions({ memberId, noteId })).revisions.map(({ body }) => body)).toEqual([null, "Likes coffee", "Likes tea"]);
});

test("what the member sees is written by owner and admins only", async () => {
  const visible = await owner.api.memberNotes.create(note({ memberVisible: true }));
  // Leaves memberVisible out, so reception is refused for what the note already is and not for
  // what it asks.
  const change = { ...note(), noteId: visible.id, expectedRevisionId: visible.currentRevision.id };
  expect(visible.currentRevision).toMatchObject({ memberVisible: true, revisedByDisplayName: "Meera Nair" });
  await expect(reception.api.memberNotes.create(note({ memberVisible: true }))).rejects.toMatchObject({
    status: 403,
    data: { error: "member visibility requires owner or admin" },
  });
  await expect(reception.api.memberNotes.revise(change)).rejects.toMatchObject({ status: 403, data: { error: "member_visible_note_owner_admin_only" } });
  // Visibility that is left out carries over from the current revision.
  expect((await owner.api.memberNotes.revise(change)).currentRevision.memberVisible).toBe(true);
});

test("a key of another note is refused in the words that the screens know", async () => {
  const input = note();
  await reception.api.memberNotes.create(input);
  const refusal = { status: 409, data: { error: "idempotency key already used for a different request" } };
  await expect(reception.api.memberNotes.create({ ...input, body: "Likes water" })).rejects.toMatchObject(refusal);
});
