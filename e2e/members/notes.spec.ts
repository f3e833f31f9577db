import { expect, test } from "../journey";
import { openNewMember } from "./open-member";

type Note = { id: string; memberId: string };
type Revision = { noteId: string; body: string | null; memberVisible: boolean; retracted: boolean };

test("a note is there once also when its answer was lost; it is changed, taken back and still found", async ({ page, trial }) => {
  const { memberId } = await openNewMember(page, trial);
  const button = (name: string) => page.getByRole("button", { name, exact: true });
  await expect(page.getByText("No notes on this member yet.")).toBeVisible();
  await trial.post("faults", { path: "memberNotes.create", kind: "lost-answer", times: 1 });
  await page.getByLabel("New internal note").fill("Sore knee");
  await button("Add note").click();
  await expect(page.getByRole("alert").filter({ hasText: "Tovrek could not be reached." })).toBeVisible();
  await button("Add note").dblclick();
  await expect(page.getByText("Notes · 1", { exact: true })).toBeVisible();
  await expect(page.getByLabel("New internal note")).toHaveValue("");
  const noteIds = (await trial.get<Note[]>("records?kind=memberNotes")).filter((note) => note.memberId === memberId).map(({ id }) => id);
  expect(noteIds).toHaveLength(1);

  await button("Edit note").click();
  const editor = page.getByRole("dialog", { name: "Edit note" });
  await editor.getByLabel("Note text").fill("Sore knee, better now");
  await editor.getByRole("checkbox", { name: "Visible to member" }).click();
  // The keyboard leaves little room, yet staff see what became of the save.
  await page.setViewportSize({ width: 360, height: 380 });
  await trial.post("faults", { path: "memberNotes.revise", kind: "no-answer", times: 1 });
  await editor.getByRole("button", { name: "Save changes" }).click();
  await expect(editor.getByRole("alert")).toBeInViewport({ ratio: 1 });
  await page.setViewportSize({ width: 360, height: 640 });
  await editor.getByRole("button", { name: "Save changes" }).click();
  await expect(page.getByText("Sore knee, better now", { exact: true })).toBeVisible();
  await button("Show history").click();
  await expect(page.getByText("History · 2 versions")).toBeVisible();

  await button("Retract note").click();
  await button("Confirm retract").click();
  await expect(page.getByText("No notes on this member yet.")).toBeVisible();
  await page.getByRole("checkbox", { name: "Show retracted notes" }).click();
  await expect(page.getByText("This note was retracted.")).toBeVisible();
  const revisions = (await trial.get<Revision[]>("records?kind=noteRevisions")).filter(({ noteId }) => noteIds.includes(noteId));
  expect(revisions.map(({ body, memberVisible }) => [body, memberVisible])).toEqual([
    ["Sore knee", false],
    ["Sore knee, better now", true],
    [null, true],
  ]);
});

test("a note or measurement that another phone has changed is refused, and opened again it shows that change", async ({ page, trial }) => {
  const { memberId, call, open } = await openNewMember(page, trial);
  const button = (name: string | RegExp) => page.getByRole("button", { name, exact: true });
  const form = page.getByRole("dialog");
  const { id: noteId, currentRevision } = await call<Note & { currentRevision: { id: string } }>("memberNotes.create", {
    memberId,
    body: "Sore knee",
    requestKey: "note-first",
  });
  const values = { memberId, waistCm: null, chestCm: null, armCm: null, bodyFatPct: null, note: null };
  const { measurement } = await call<{ measurement: { id: string; measuredOn: string } }>("bodyMeasurements.create", {
    ...values,
    weightKg: 70,
    requestKey: "measurement-first",
  });
  await open();
  await call("memberNotes.revise", { memberId, noteId, body: "No squats", expectedRevisionId: currentRevision.id, requestKey: "note-second" });
  const correction = { measurementId: measurement.id, expectedRevisionNo: 1, measuredOn: measurement.measuredOn, requestKey: "measurement-second" };
  await call("bodyMeasurements.correct", { ...values, ...correction, weightKg: 71 });

  await button(/^Correct the .* entry$/).click();
  await button("Save correction").click();
  await expect(form.getByRole("alert")).toContainText("Reopen it to see the latest values");
  await button("Cancel").click();
  await expect(page.getByText(/^71 kg · /).last()).toBeVisible();
  await button(/^Correct the .* entry$/).click();
  await expect(form.getByLabel("Weight (kg, required)")).toHaveValue("71");
  await button("Cancel").click();

  await button("Edit note").click();
  await form.getByLabel("Note text").fill("Sore elbow");
  await button("Save changes").click();
  await expect(form.getByRole("alert")).toContainText("Reopen it to see the latest version");
  await button("Cancel").click();
  await expect(page.getByText("No squats", { exact: true })).toBeVisible();
  await button("Edit note").click();
  await expect(form.getByLabel("Note text")).toHaveValue("No squats");
  await button("Cancel").click();
});
