/*
 * Follows notes and measurements through creating, changing and retracting, while answers get
 * lost, other sessions interfere or the network is slow. Changes name the revision they build on,
 * so a sheet opened on an older one is refused and must say so. The tests play the other phone by
 * sending calls directly, then have the page read again before they press save. Faults are posted
 * just before the press they are meant for, since they count down by use.
 */
import { holdRequests } from "../hold-requests";
import { expect, test } from "../journey";
import { openNewMember, readAgain } from "./open-member";

type Note = { id: string; memberId: string };
type VersionedNote = { id: string; currentRevision: { id: string } };
type Revision = { noteId: string; body: string | null; memberVisible: boolean; retracted: boolean };

test("a note is there once also when its answer was lost; it is changed, taken back and still found", async ({ page, trial }) => {
  const { memberId } = await openNewMember(page, trial);
  const button = (name: string) => page.getByRole("button", { name, exact: true });
  await expect(page.getByText("No notes on this member yet.")).toBeVisible();
  // Set before the press, and for one use, so only this first create meets it.
  await trial.post("faults", { path: "memberNotes.create", kind: "lost-answer", times: 1 });
  await page.getByLabel("New internal note").fill("Sore knee");
  await button("Add note").click();
  await expect(page.getByText("Notes · 1", { exact: true })).toBeVisible();
  await expect(page.getByLabel("New internal note")).toHaveValue("");
  // The records cover the whole gym, so they are narrowed to this member. The ids are kept because
  // revisions, read further down, name their note and are picked by it.
  const noteIds = (await trial.get<Note[]>("records?kind=memberNotes")).filter((note) => note.memberId === memberId).map(({ id }) => id);
  expect(noteIds).toHaveLength(1);

  await button("Edit note").click();
  const editor = page.getByRole("dialog", { name: "Edit note" });
  await editor.getByLabel("Note text").fill("Sore knee, better now");
  await editor.getByRole("checkbox", { name: "Visible to member" }).click();
  // The keyboard leaves little room, yet staff see what became of the save.
  await page.setViewportSize({ width: 360, height: 380 });
  // This save fails and the same button is pressed again below. The revision list at the end shows
  // that the failed attempt left no version of its own.
  await trial.post("faults", { path: "memberNotes.revise", kind: "no-answer", times: 1 });
  await editor.getByRole("button", { name: "Save changes" }).click();
  await expect(editor.getByRole("alert")).toBeInViewport({ ratio: 1 });
  // Back to the full height, as if the keyboard had closed, before the retry.
  await page.setViewportSize({ width: 360, height: 640 });
  await editor.getByRole("button", { name: "Save changes" }).click();
  await expect(editor).toBeHidden();
  await expect(page.getByText("Sore knee, better now", { exact: true })).toBeVisible();
  await button("Show history").click();
  await expect(page.getByText("History · 2 versions")).toBeVisible();

  await button("Retract note").click();
  await button("Confirm retract").click();
  await expect(page.getByText("No notes on this member yet.")).toBeVisible();
  await page.getByRole("checkbox", { name: "Show retracted notes" }).click();
  await expect(page.getByText("This note was retracted.")).toBeVisible();
  // Revisions are selected by the note ids gathered at the start, because the note itself no
  // longer shows in the default list once it is retracted.
  const revisions = (await trial.get<Revision[]>("records?kind=noteRevisions")).filter(({ noteId }) => noteIds.includes(noteId));
  // Order and number both count. Retracting adds a third revision with no body instead of deleting
  // the earlier two, and it keeps the visibility of the edit before it. A save stored twice would
  // make four rows and fail.
  expect(revisions.map(({ body, memberVisible }) => [body, memberVisible])).toEqual([
    ["Sore knee", false],
    ["Sore knee, better now", true],
    [null, true],
  ]);
});

test("what another phone changes under an open sheet is told there, and nothing of it is overwritten", async ({ page, trial }) => {
  const { memberId, call, open } = await openNewMember(page, trial);
  // Playwright ignores exact when the name is a regular expression, so the patterns below carry
  // their own ^ and $.
  const button = (name: string | RegExp) => page.getByRole("button", { name, exact: true });
  // Matches whichever dialog is open, by no name. Each sheet is therefore cancelled before the
  // next one is opened, or the locator would find two.
  const form = page.getByRole("dialog");
  const first = await call<VersionedNote>("memberNotes.create", { memberId, body: "Sore knee", requestKey: "note-first" });
  // The note id stays that of the first answer while the revision id comes from the version passed
  // in. So noteOf(second) still means the same note, but builds on its second revision.
  const noteOf = ({ currentRevision }: VersionedNote) => ({ memberId, noteId: first.id, expectedRevisionId: currentRevision.id });
  // Every optional measure is given as null, so that create and correct differ in weight alone.
  const values = { memberId, waistCm: null, chestCm: null, armCm: null, bodyFatPct: null, note: null };
  const { measurement } = await call<{ measurement: { id: string; measuredOn: string } }>("bodyMeasurements.create", {
    ...values,
    weightKg: 70,
    requestKey: "measurement-first",
  });
  await open();

  // The sheet is opened before the colleague's correction and so starts from revision 1.
  await button(/^Correct the .* entry$/).click();
  // Names revision 1 as its base. Once it is accepted, the open sheet, which started from the same
  // revision, is out of date.
  const correction = { measurementId: measurement.id, expectedRevisionNo: 1, measuredOn: measurement.measuredOn, requestKey: "measurement-second" };
  await call("bodyMeasurements.correct", { ...values, ...correction, weightKg: 71 });
  await readAgain(page);
  // Waits until the record behind shows the new weight. The refusal below is then proven even
  // though the page has already read the newer value.
  await expect(page.getByText(/^71 kg · /).last()).toBeVisible();
  await button("Save correction").click();
  await expect(form.getByRole("alert")).toContainText("Reopen it to see the latest values");
  await button("Cancel").click();
  await button(/^Correct the .* entry$/).click();
  // Reopening is what the alert advised, and it must bring 71, the colleague's value, and not the
  // 70 seen before.
  await expect(form.getByLabel("Weight (kg, required)")).toHaveValue("71");
  await button("Cancel").click();

  await button("Retract note").click();
  // Falls between the first press and its confirmation, so the confirmation still refers to the
  // revision that was on the screen when retracting began.
  const second = await call<VersionedNote>("memberNotes.revise", { ...noteOf(first), body: "No squats", requestKey: "note-second" });
  await readAgain(page);
  await expect(page.getByText("No squats", { exact: true })).toBeVisible();
  await button("Confirm retract").click();
  await expect(form.getByRole("alert")).toContainText("Reopen it to see the latest version");
  await button("Cancel").click();

  await button("Edit note").click();
  await form.getByLabel("Note text").fill("Sore elbow");
  // Has to build on the second revision, since the first is no longer the current one and would be
  // refused like the sheet above.
  await call("memberNotes.retract", { ...noteOf(second), requestKey: "note-third" });
  await readAgain(page);
  await expect(page.getByText("No notes on this member yet.")).toBeVisible();
  await button("Save changes").click();
  await expect(form.getByRole("alert")).toContainText("Reopen it to see the latest version");
  // The refused text stays in the field, so what was typed can still be copied out.
  await expect(form.getByLabel("Note text")).toHaveValue("Sore elbow");
});

test("over a slow network the next change of a note or measurement goes on from the last one, and a refused one finds who has gone on", async ({
  page,
  trial,
}) => {
  const { memberId, call, open } = await openNewMember(page, trial);
  const button = (name: string | RegExp) => page.getByRole("button", { name, exact: true });
  await call("memberNotes.create", { memberId, body: "Sore knee", requestKey: "note-first" });
  await call("bodyMeasurements.create", { memberId, weightKg: 70, requestKey: "measurement-first" });
  await open();
  // The record must have been drawn before reads are held back, or there would be no note to edit.
  await expect(button("Edit note")).toBeVisible();
  // From here the page can't learn new revision ids by reading the member again. The second round
  // of each loop succeeds only if the page goes on from what the first save answered.
  const letRead = await holdRequests(page, "**/members/get*");
  const sheet = page.getByRole("dialog");
  for (const text of ["Sore elbow", "Sore elbow, better now"]) {
    await button("Edit note").click();
    await sheet.getByLabel("Note text").fill(text);
    await button("Save changes").click();
    await expect(sheet).toBeHidden();
    await expect(page.getByText(text, { exact: true }).first()).toBeVisible();
  }
  for (const weight of ["71", "72"]) {
    await button(/^Correct the .* entry$/).click();
    await sheet.getByLabel("Weight (kg, required)").fill(weight);
    await button("Save correction").click();
    // A refused correction would leave the sheet open, as in the test above, so its closing is the
    // sign that 72 was accepted on top of 71.
    await expect(sheet).toBeHidden();
  }
  letRead();

  // Holds the create until the Attendance tab is open, so that its refusal arrives when the notes
  // are no longer on the screen.
  const answer = await holdRequests(page, "**/memberNotes/create*");
  await trial.post("faults", { path: "memberNotes.create", kind: "status", status: 403, times: 1 });
  await page.getByLabel("New internal note").fill("Called, no answer");
  await button("Add note").click();
  await page.getByRole("tab", { name: "Attendance" }).click();
  answer();
  // Checks the order too: what was refused, whose record, why, and then the typed text. The s flag
  // lets the dots run across line breaks.
  await expect(page.getByRole("alertdialog")).toContainText(/^Note.*Rani Paul: Your current role cannot do this in this gym\..*Called, no answer/s);
});
