/*
 * Takes one correction from the first edit to the saved answer, through three phases around one
 * draft. A preview turns the draft into a request and fixes it; saving sends that same request, so
 * what is recorded is what was shown. If the outcome of a save is unclear, the request is stored
 * under account, business and visit and can be repeated with the same key, also from a sheet
 * opened later. A clear refusal opens the fields again. Previews and saves both run through
 * useSave, which supplies busy and problem.
 */
import { useRef, useState } from "react";
import { fieldsOf } from "@/api/fields-of";
import { newRequestKey } from "@/api/request-key";
import type { ApiClient } from "@/api/staff-api";
import { keepAnswer } from "@/data/outbox/keep-answer";
import { tellSaved } from "@/data/saves/tell-saved";
import { useSave } from "@/data/saves/use-save";
import { withTimeout } from "@/data/saves/write-attempts";
import { useHeld } from "@/ui/forms/use-held";
import { correctionAttemptAfterFailure, correctionAttemptIdentity, correctionAttemptStore } from "./correction-attempt-store";
import {
  ambiguousCorrectionCopy,
  buildCorrectionInput,
  type CorrectionDraft,
  type CorrectionInput,
  type CorrectionKind,
  type CorrectionPreview,
  classifyCorrectionFailure,
  correctionFailureCopy,
  correctionKindNeedsTime,
  defaultCorrectionKind,
} from "./correction-rules";
import { isoToBusinessWallClock } from "./gym-wall-clock";

export type VisitToCorrect = {
  id: string;
  memberId: string;
  memberName: string;
  branchId: string;
  arrivedAt: string;
  checkedOutAt: string | null;
};

export type CorrectionProps = {
  api: ApiClient;
  accountId: string;
  businessId: string;
  /** The caller's own recording assignment. */
  assignmentId: string;
  timezone: string;
  visit: VisitToCorrect;
  onClose: () => void;
};

/**
 * - editing: the values may be changed
 * - previewed: they are fixed, and saving sends exactly what was previewed
 * - held: a save may have been applied; it can be repeated or given up
 */
type Phase = { name: "editing" } | { name: "previewed"; request: CorrectionInput; preview: CorrectionPreview } | { name: "held"; request: CorrectionInput };

const EDITING = { name: "editing" } as const;
const NO_CLOCK = { date: "", time: "" };

/** Corrects one visit: first a preview, then the same request as the correction itself. */
export function useCorrection({ api, accountId, businessId, assignmentId, timezone, visit, onClose }: CorrectionProps) {
  // Keeps the assignment of the first render, even if the prop changes while the sheet is open.
  const expectedAssignmentId = useHeld(assignmentId, true);
  const identity = correctionAttemptIdentity(accountId, businessId, visit.id);
  const clockOf = (instant: string) => isoToBusinessWallClock(instant, timezone);
  // Read once per mount. The draft and the phase start from it and don't follow a changed visit,
  // so another visit needs a new mount.
  const [held] = useState(() => correctionAttemptStore.get(identity)?.input ?? null);
  // A held check-out at 04:45 UTC is shown as 10:15 in Kolkata. A held request without a corrected
  // time starts from the arrival, and the fields are blank if the instant or zone can't be read.
  const [draft, setDraft] = useState<CorrectionDraft>(() =>
    held
      ? { kind: held.kind, reason: held.reason, ...(clockOf(correctedInstant(held) ?? visit.arrivedAt) ?? clockOf(visit.arrivedAt) ?? NO_CLOCK) }
      : { kind: defaultCorrectionKind, reason: "", ...(clockOf(visit.checkedOutAt ?? visit.arrivedAt) ?? NO_CLOCK) },
  );
  const [phase, setPhase] = useState<Phase>(held ? { name: "held", request: held } : EDITING);
  const requestKey = useRef<string | null>(null);
  const { busy, problem, forgetProblem, save } = useSave({ title: "Correct visit", about: visit.memberName });

  const change = (values: Partial<CorrectionDraft>) => {
    if (busy || phase.name !== "editing") return;
    setDraft((before) => ({ ...before, ...values }));
    forgetProblem();
  };

  const preview = async () => {
    // The key outlives repeated previews, invalid input and a return to editing. A failed preview
    // or save clears it, and the next preview makes another.
    requestKey.current ??= newRequestKey("correction");
    const facts = { memberId: visit.memberId, visitId: visit.id, expectedAssignmentId, requestKey: requestKey.current };
    const built = buildCorrectionInput({ ...facts, draft, timezone });
    if (!built.ok) return built.message;
    try {
      // The answer is awaited before setPhase runs, so a failed preview leaves the phase as it
      // was.
      setPhase({ name: "previewed", request: built.input, preview: await withTimeout(api.attendanceVisits.previewCorrection(built.input)) });
      return null;
    } catch (failure) {
      requestKey.current = null;
      const kind = classifyCorrectionFailure(failure);
      // A preview records nothing, so an unclear outcome here gets its own message and not the one
      // for saves.
      return { kind, message: kind === "ambiguous" ? "The preview could not be loaded. Try again." : correctionFailureCopy[kind] };
    }
  };

  const send = async (request: CorrectionInput, previewed: CorrectionPreview | null) => {
    try {
      const correction = await withTimeout(api.attendanceVisits.correct(request));
      // The answer names the correction alone; what it makes of the visit was previewed.
      const corrected = { ...previewed?.original, ...previewed?.effective, latestCorrectionId: fieldsOf(correction).id };
      void keepAnswer({ accountId, businessId }, "visits", corrected);
    } catch (failure) {
      const kind = classifyCorrectionFailure(failure);
      const attempt = correctionAttemptAfterFailure(kind, request);
      // A refusal such as 409 gives null, which clears any stored attempt; an unclear failure such
      // as 503 stores the request. The held request carries its own key, so the ref can be emptied
      // either way.
      correctionAttemptStore.set(identity, attempt);
      requestKey.current = null;
      setPhase(attempt ? { name: "held", request } : EDITING);
      return { message: correctionFailureCopy[kind], kind, typed: attempt ? "" : typedOf(draft) };
    }
    // Outside the try, so that a failure in tellSaved isn't taken for a failed correction. The
    // attempt is cleared first, or the next opening would offer to repeat a finished one.
    correctionAttemptStore.set(identity, null);
    await tellSaved();
    onClose();
    return null;
  };

  const editAgain = () => {
    setPhase(EDITING);
    forgetProblem();
  };

  return {
    draft,
    phase,
    error: problem || (phase.name === "held" && !busy ? ambiguousCorrectionCopy : ""),
    busy,
    change,
    /** The fields then show the visit's own time, to start from. */
    chooseKind: (kind: CorrectionKind) => change({ kind, ...clockOf((kind === "checkout_set" && visit.checkedOutAt) || visit.arrivedAt) }),
    preview: () => save(preview),
    save() {
      // Here save is the function from useSave, not this method. A held phase has no preview to
      // pass on.
      if (phase.name !== "editing") save(() => send(phase.request, phase.name === "previewed" ? phase.preview : null));
    },
    /** Nothing was saved under the key, so it stays. */
    changeAgain: editAgain,
    discard() {
      // Gives up the repeat but undoes nothing that may have been applied. The draft stays, and
      // the next preview gets a new key.
      correctionAttemptStore.set(identity, null);
      editAgain();
    },
  };
}

export type Correction = ReturnType<typeof useCorrection>;

const typedOf = ({ kind, date, time, reason }: CorrectionDraft) => (correctionKindNeedsTime(kind) ? `${date} ${time}\n${reason}` : reason);

function correctedInstant(request: CorrectionInput): string | null {
  if (request.kind === "arrival") return request.correctedArrivedAt;
  return request.kind === "checkout_set" ? request.correctedCheckedOutAt : null;
}
