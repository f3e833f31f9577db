/*
 * Runs `describeUpdates` as a pure function over one set of facts at a time, without a device or a
 * rendered screen. Each case changes a few facts of a quiet state and names just the fields of the
 * view that its rule is about.
 */
import { describeUpdates, type UpdateFacts } from "./describe-updates";

/**
 * By itself this gives the phase "idle": nothing runs, waits or has failed, and the app runs what
 * it was built with.
 */
const quiet: UpdateFacts = {
  enabled: true,
  isChecking: false,
  isDownloading: false,
  isUpdateAvailable: false,
  isUpdatePending: false,
  checkError: null,
  downloadError: null,
  downloadProgress: null,
  running: { isEmbeddedLaunch: true, updateId: "0123456789abcdef", createdAt: null },
  manual: "none",
};

// The version passed in is two blanks, so each case also checks the fallback "0.0.0". Of the
// numbers, 0.456 becomes 45.6 and rounds to 46, and 1.2 becomes 120 and is capped at 100. The long
// error loses its outer blanks first, then keeps 159 letters and the ellipsis, 160 in all. The
// date is built from local parts, where month 4 is May, so its text is the same in any time zone.
test.each<{ rule: string; facts: Partial<UpdateFacts>; view: object }>([
  {
    rule: "with the service off nothing shows, whatever it reports",
    facts: { enabled: false, isUpdatePending: true },
    view: { visible: false, phase: "disabled", statusText: null, bannerText: null, canCheck: false, canRestart: false, runningValue: "Built-in" },
  },
  {
    rule: "a waiting update outranks a failed restart",
    facts: { isUpdatePending: true, manual: "failed", checkError: new Error("no") },
    view: { phase: "ready", errorDetail: null, bannerText: "Update ready — Restart to apply", canCheck: false, canRestart: true },
  },
  { rule: "a download tells how far it is", facts: { isDownloading: true, downloadProgress: 0.456 }, view: { statusText: "Downloading update… 46%" } },
  { rule: "never more than all of it", facts: { isDownloading: true, downloadProgress: 1.2 }, view: { statusText: "Downloading update… 100%" } },
  { rule: "or nothing when it cannot tell", facts: { isDownloading: true, downloadProgress: Number.NaN }, view: { statusText: "Downloading update…" } },
  {
    rule: "the download's own error comes first, cut to 160",
    facts: { checkError: new Error("check"), downloadError: new Error(` ${"x".repeat(200)} `) },
    view: { phase: "failed", canCheck: true, errorDetail: `${"x".repeat(159)}…` },
  },
  { rule: "an error of blanks has no detail", facts: { checkError: new Error("  ") }, view: { phase: "failed", errorDetail: null } },
  { rule: "after a check without a find it may check again", facts: { manual: "up-to-date" }, view: { statusText: "Up to date.", canCheck: true } },
  {
    rule: "an update names itself and its time",
    facts: { running: { isEmbeddedLaunch: false, updateId: "0123456789abcdef", createdAt: new Date(2024, 4, 1, 14, 5) } },
    view: { runningValue: "Update 01234567 · 2024-05-01 14:05" },
  },
])("$rule", ({ facts, view }) => expect(describeUpdates({ ...quiet, ...facts }, "  ")).toMatchObject({ versionValue: "0.0.0", ...view }));
