/**
 * Turns the raw facts about updates into what a screen shows: texts, and whether a check or a
 * restart is on offer. `describeUpdates` first settles on a single phase, and the status, error
 * detail, banner and both permissions follow from that phase, so they can't contradict each other.
 * Nothing here keeps state or reads the clock, so equal facts give equal views.
 */
export const UPDATE_IDLE_TEXT = "Updates download in the background and apply on the next launch.";
export const UPDATE_CHECKING_TEXT = "Checking for updates…";
export const UPDATE_AVAILABLE_TEXT = "Update available — downloading…";
export const UPDATE_BANNER_TEXT = "Update ready — Restart to apply";
export const UPDATE_UP_TO_DATE_TEXT = "Up to date.";
export const UPDATE_FAILED_TEXT = "Update check failed. Try again when the phone is online.";

export type UpdateFacts = {
  /** Whether this build takes updates over the air at all. */
  enabled: boolean;
  isChecking: boolean;
  isDownloading: boolean;
  isUpdateAvailable: boolean;
  /** A downloaded update waits for a restart. */
  isUpdatePending: boolean;
  /**
   * Both errors may be set at once; the view then tells the one of the download.
   */
  checkError: Error | null;
  downloadError: Error | null;
  /** From 0 to 1. */
  downloadProgress: number | null;
  running: { isEmbeddedLaunch: boolean; updateId: string | null; createdAt: Date | null };
  /** What came of the last press on a button of this screen. */
  manual: "none" | "up-to-date" | "failed";
};

type UpdatePhase = "disabled" | "idle" | "checking" | "downloading" | "available" | "ready" | "up-to-date" | "failed";

export type UpdateView = {
  visible: boolean;
  phase: UpdatePhase;
  versionValue: string;
  runningValue: string;
  statusText: string | null;
  errorDetail: string | null;
  bannerText: string | null;
  canCheck: boolean;
  canRestart: boolean;
};

/**
 * A failure without an error, or with a blank message, still has the phase "failed" but no detail.
 * `canCheck` is off while a check or download runs and while an update waits, so at most one of
 * the two buttons can be used at a time.
 */
export function describeUpdates(facts: UpdateFacts, appVersion: string): UpdateView {
  const phase = decidePhase(facts);
  const ready = phase === "ready";
  return {
    visible: facts.enabled,
    phase,
    versionValue: appVersion.trim() || "0.0.0",
    runningValue: describeRunning(facts.running),
    statusText: describePhase(phase, facts.downloadProgress),
    errorDetail: phase === "failed" ? shorten((facts.downloadError ?? facts.checkError)?.message.trim() ?? "") : null,
    bannerText: ready ? UPDATE_BANNER_TEXT : null,
    canCheck: phase !== "disabled" && phase !== "checking" && phase !== "downloading" && !ready,
    canRestart: ready,
  };
}

/** The first that holds. A waiting update outranks a failure, so that the restart stays on offer. */
function decidePhase(facts: UpdateFacts): UpdatePhase {
  if (!facts.enabled) return "disabled";
  // Work under way goes before everything below, so an error from an earlier try doesn't show
  // during a new one.
  if (facts.isDownloading) return "downloading";
  if (facts.isChecking) return "checking";
  if (facts.isUpdatePending) return "ready";
  if (facts.downloadError || facts.checkError || facts.manual === "failed") return "failed";
  // Reached only when no download runs and nothing has failed: the update is known but not yet
  // fetched.
  if (facts.isUpdateAvailable) return "available";
  return facts.manual === "up-to-date" ? "up-to-date" : "idle";
}

function describePhase(phase: UpdatePhase, progress: number | null): string | null {
  switch (phase) {
    case "disabled":
      return null;
    case "downloading":
      // The finite check keeps "NaN%" off the screen, and the limits hold the number between 0 and
      // 100 even if the progress strays outside 0 to 1.
      return progress !== null && Number.isFinite(progress)
        ? `Downloading update… ${Math.min(100, Math.max(0, Math.round(progress * 100)))}%`
        : "Downloading update…";
    // The two phases handled above have no entry in `PHASE_TEXTS`. A new phase needs a text there
    // or a case here, or this lookup doesn't type-check.
    default:
      return PHASE_TEXTS[phase];
  }
}

const PHASE_TEXTS = {
  idle: UPDATE_IDLE_TEXT,
  checking: UPDATE_CHECKING_TEXT,
  available: UPDATE_AVAILABLE_TEXT,
  ready: UPDATE_BANNER_TEXT,
  "up-to-date": UPDATE_UP_TO_DATE_TEXT,
  failed: UPDATE_FAILED_TEXT,
};

function describeRunning({ isEmbeddedLaunch, updateId, createdAt }: UpdateFacts["running"]): string {
  if (isEmbeddedLaunch || !updateId) return "Built-in";
  // Without a usable time the filter drops the second part, so that no separator is left at the
  // end: "Update 01234567".
  return [`Update ${updateId.slice(0, 8)}`, formatUpdateTime(createdAt)].filter(Boolean).join(" · ");
}

/** 2024-05-01 14:05, in the phone's own time zone. */
export function formatUpdateTime(instant: Date | null | undefined): string | null {
  // An invalid `Date` is still an object, so only its NaN time gives it away.
  if (!instant || Number.isNaN(instant.getTime())) return null;
  // `getMonth` counts from 0, hence the 1 added; padding makes 5 into "05".
  const [month, day, hour, minute] = [instant.getMonth() + 1, instant.getDate(), instant.getHours(), instant.getMinutes()].map((field) =>
    String(field).padStart(2, "0"),
  );
  return `${instant.getFullYear()}-${month}-${day} ${hour}:${minute}`;
}

const LONGEST_DETAIL = 160;

function shorten(message: string): string | null {
  if (!message) return null;
  // One character less than the limit is kept, to leave room for the ellipsis.
  return message.length > LONGEST_DETAIL ? `${message.slice(0, LONGEST_DETAIL - 1)}…` : message;
}
