/*
 * Takes one gym's branches through their whole life on the team page, in a single test whose steps
 * build on each other. A new branch is renamed, receives Fort Kochi's members, gives them back,
 * and can only then be closed. On the way, faults make the server do the work but fail to say so,
 * and the page has to report what really happened.
 */
import { button, panel, sheet } from "../controls";
import { expect, test } from "../journey";
import { openTeam } from "./team-page";

test("a branch is made, renamed, filled, emptied, closed and opened again, with the reason where that cannot be", async ({ page, trial }) => {
  await openTeam(page, trial);
  const branches = panel(page, "Branches");
  await button(page, "Add a branch").click();
  const adding = sheet(page, "Add a branch");
  // Lower case on purpose: `fort kochi` must collide with the existing `Fort Kochi`, so names are
  // compared without regard to case.
  await adding.getByLabel("New branch name").fill("fort kochi");
  await button(adding, "Save branch name").click();
  await expect(adding.getByRole("alert")).toHaveText("A branch with that name already exists. Choose a different name.");
  // A branch that landed without an answer counts as created: sent again, its name would be taken.
  await trial.post("faults", { path: "branches.create", kind: "lost-answer", times: 1 });
  // The outer spaces are dropped before saving, as the message `Harbour Road created.` shows.
  // Enter has to submit the form just as the button does.
  await adding.getByLabel("New branch name").fill(" Harbour Road ");
  await adding.getByLabel("New branch name").press("Enter");
  await expect(page.getByText("Harbour Road created.")).toBeVisible();
  await expect(adding).toBeHidden();

  await button(page, "Rename Harbour Road").click();
  await sheet(page, "Rename branch").getByLabel("New name for Harbour Road").fill("Harbour Lane");
  await button(sheet(page, "Rename branch"), "Save branch name").click();
  await expect(page.getByText("Branch renamed to Harbour Lane.")).toBeVisible();

  // So do members who moved.
  await trial.post("faults", { path: "branches.moveMembers", kind: "late-status", status: 503, times: 1 });
  await button(page, "Move members Fort Kochi").click();
  const moving = page.getByRole("dialog", { name: /^Move \d+ members from Fort Kochi$/ });
  await moving.getByRole("radio", { name: "Harbour Lane" }).click();
  await button(moving, "Confirm move members").click();
  await expect(page.getByText(/^Moved \d+ members to Harbour Lane\.$/)).toBeVisible();
  await expect(moving).toBeHidden();
  // The `^` keeps a branch with 10 or 20 members from counting as one with 0.
  await expect(branches.getByText(/^0 members · 0 open cash/)).toHaveCount(2);

  const close = async (name: string) => {
    await button(page, `Deactivate ${name}`).click();
    await button(sheet(page, `Deactivate ${name}?`), `Confirm deactivate ${name}`).click();
  };
  // Closes the sheet again after reading the reason, so that the next branch's button can be
  // reached.
  const refused = async (name: string, reason: string) => {
    await close(name);
    await expect(sheet(page, `Deactivate ${name}?`).getByRole("alert")).toHaveText(reason);
    await button(sheet(page, `Deactivate ${name}?`), "Close").click();
  };
  // Three branches, three different obstacles. The second exists only because the members were
  // moved to Harbour Lane above, so this step cannot come earlier.
  await refused("Marine Drive", "This branch still has an open cash session. Close it, then deactivate the branch.");
  await refused("Harbour Lane", "Members on roll have this as their home branch. Move them to another branch first, then deactivate it.");
  await refused("Fort Kochi", "Staff still hold permissions scoped to this branch. Move those staff to another branch first, then deactivate it.");
  // On another page they may do so.
  await button(page, "Open Divya Menon").click();
  // Waiting for the person's page makes sure that there is something to go back from. On return
  // the old refusal must be gone, since the permissions may have changed in the meantime.
  await expect(button(page, "Manage permissions")).toBeVisible();
  await page.goBack();
  await expect(page.getByText(/^Staff still hold permissions scoped to this branch/)).toBeHidden();
  await button(page, "Move members Harbour Lane").click();
  // No destination is picked this time: the sheet's own preselection is used, and the next line
  // shows that it is Fort Kochi. Once empty, Harbour Lane can be closed.
  await button(page, "Confirm move members").click();
  await expect(page.getByText(/^Moved \d+ members to Fort Kochi\.$/)).toBeVisible();
  await close("Harbour Lane");
  await expect(page.getByText(/^Harbour Lane is deactivated\./)).toBeVisible();
  await button(page, "Reactivate Harbour Lane").click();
  await expect(page.getByText("Harbour Lane is active again and appears in the branch pickers.")).toBeVisible();
  await expect(button(page, "Deactivate Harbour Lane")).toBeVisible();

  // Nobody looks in vain for a new one while the list can't be read again.
  await trial.post("faults", { path: "branches.manage", kind: "status", status: 503, times: 1000 });
  await button(page, "Add a branch").click();
  await adding.getByLabel("New branch name").fill("Beach Road");
  await button(adding, "Save branch name").click();
  await expect(page.getByText(/^What was saved is recorded/)).toBeInViewport({ ratio: 1 });
  await expect(adding).toBeHidden();
});
