/*
 * Turns camera readings and typed text into visit requests and keeps the state that the screen
 * draws. A reading must pass the latch and the check for a pass recorded just now; typed text goes
 * straight to submit. Submit checks the branch and the token, builds an intent and sends it:
 * success ends in show, failure freezes the intent for a repeat or for a lookup by checkSaved. The
 * camera then stays locked until scanAgain, startAnew or chooseBranch releases it.
 */
import { useRef, useState } from "react";
import type { InferOutput } from "valibot";
import type { ApiClient } from "@/api/staff-api";
import type { scanPassOutput } from "@/contracts/attendance/attendance-visits";
import type { Scope } from "@/data/local/scopes/scope-store";
import { keepAnswer } from "@/data/outbox/keep-answer";
import { type SaveProblem, useSave } from "@/data/saves/use-save";
import { classifyWriteFailure, withTimeout } from "@/data/saves/write-attempts";
import type { AttendanceBranch, VisitContext } from "@/features/attendance/day/attendance-rights";
import { nextScanIntent, type PassScanIntent, passScanFailure, passScanFailureCopy, scannedTokenLooksShaped, scanTokenInput } from "./pass-scan-rules";

export type ScanResult = InferOutput<typeof scanPassOutput>;

export type PassScanProps = {
  scope: Scope;
  api: ApiClient;
  branches: readonly AttendanceBranch[];
  branchId: string;
  context: Pick<VisitContext, "assignmentId">;
};

/** Somebody who holds a recorded pass on before the camera does not arrive a second time. */
const GONE_AFTER_MS = 5_000;

/**
 * Shown when the lookup answers anything but "found". The intent stays frozen, so staff can check
 * again.
 */
const STILL_SAVING_COPY = "No saved result yet. The request may still be saving — check again shortly, or start a new scan when ready.";

/**
 * Records whoever shows a pass, once: a failed request is frozen, and the same pass at the same branch sends exactly that one
 * again. The camera sees a code many times a second and is locked from the first reading until it is released.
 */
export function usePassScan({ scope, api, branches, branchId: firstBranchId, context }: PassScanProps) {
  // The prop only gives the first branch; a later change of it does not move the choice.
  const [branchId, setBranchId] = useState(firstBranchId);
  const [text, setText] = useState("");
  const [result, setResult] = useState<ScanResult | null>(null);
  const [frozen, setFrozen] = useState<PassScanIntent | null>(null);
  const [isLocked, setIsLocked] = useState(false);
  // Set before anything is drawn anew, unlike the lock.
  const latch = useRef(false);
  // The token is written when a visit is recorded, the time when the next scan begins and at each
  // repeated reading. A ref, since readings must see the new time without a render.
  const recorded = useRef({ token: "", seenAtMs: 0 });
  const { busy, problem, forgetProblem, save } = useSave({ title: "Scan a member pass" });
  const branch = branches.find(({ id }) => id === branchId);

  const release = () => {
    latch.current = false;
    setIsLocked(false);
  };

  const isRecorded = (code: string) => {
    const { token, seenAtMs } = recorded.current;
    // performance.now is not moved when the phone's clock is set. A reading 4,000 ms after the
    // last is the same showing and renews the time; one after 6,000 ms, or of another pass, is an
    // arrival.
    if (scanTokenInput(code) !== token || performance.now() - seenAtMs > GONE_AFTER_MS) return false;
    recorded.current.seenAtMs = performance.now();
    return true;
  };

  // The common end of a scan and of a lookup. Keeping the visit on the phone is not waited for, so
  // the result appears at once.
  const show = ({ token }: PassScanIntent, found: ScanResult) => {
    void keepAnswer(scope, "visits", found.visit);
    recorded.current.token = token;
    setResult(found);
    setFrozen(null);
    setText("");
  };

  const submit = (typed: string) =>
    save(async () => {
      // Both checks come before an intent exists, so a refusal here freezes nothing new and sends
      // nothing. The branch is asked first, whatever the code looks like.
      if (branch?.status !== "active") return passScanFailureCopy["invalid-branch"];
      if (!scannedTokenLooksShaped(typed)) return passScanFailureCopy["pass-unavailable"];
      // Locks the camera for typed text too; readCode has already done so for its own readings.
      setIsLocked(true);
      const intent = nextScanIntent({ frozen, token: scanTokenInput(typed), branchId, assignmentId: context.assignmentId });
      try {
        show(intent, await withTimeout(api.attendanceVisits.scanPass(intent)));
        return null;
      } catch (error) {
        // Every failure freezes the intent, a plain refusal included. mayBeSaved sets apart the
        // ambiguous ones, where the visit may be recorded although no answer came.
        setFrozen(intent);
        return { ...problemOf(error), mayBeSaved: classifyWriteFailure(error) === "ambiguous" };
      }
    });

  const resolve = async (intent: PassScanIntent): Promise<SaveProblem | null> => {
    try {
      const answer = await withTimeout(api.attendanceVisits.resolvePass(intent));
      if (answer.status !== "found") return STILL_SAVING_COPY;
      // The visit comes from the earlier request, so it is marked as replayed whatever else the
      // answer holds.
      show(intent, { ...answer, replayed: true });
      return null;
    } catch (error) {
      // A failed lookup tells nothing about the first request, so that one may still be saved,
      // whatever the error was.
      return { ...problemOf(error), mayBeSaved: true };
    }
  };

  return {
    branch,
    text,
    result,
    message: problem,
    busy,
    isFrozen: frozen !== null,
    isLocked,
    setText,
    submit,
    /** The frozen request stays. */
    chooseBranch(id: string) {
      setBranchId(id);
      release();
    },
    readCode(code: string) {
      // The latch stops readings that arrive before the next render, isLocked those after typed
      // text was sent, and busy those during a running save or lookup.
      if (latch.current || isLocked || busy) return;
      // Asked before the latch is set, so a pass still lying there does not lock out the next
      // person.
      if (isRecorded(code)) return;
      latch.current = true;
      setIsLocked(true);
      submit(code);
    },
    checkSaved() {
      if (frozen) save(() => resolve(frozen));
    },
    scanAgain() {
      setResult(null);
      forgetProblem();
      // The pass may have been before the camera for as long as the result was read, so the time
      // counts from here and not from the recording.
      recorded.current.seenAtMs = performance.now();
      release();
    },
    startAnew() {
      // Gives up the frozen request, so the next scan gets an intent of its own even for the same
      // pass. scanAgain keeps it.
      setFrozen(null);
      forgetProblem();
      release();
    },
  };
}

export type PassScan = ReturnType<typeof usePassScan>;

function problemOf(error: unknown) {
  const kind = passScanFailure(error);
  return { kind, message: passScanFailureCopy[kind] };
}
