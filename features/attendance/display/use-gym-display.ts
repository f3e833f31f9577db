import { useFocusEffect } from "expo-router";
import { useCallback, useEffect, useState } from "react";
import { readApiOutcome } from "@/api/api-outcome";
import { gymApi } from "@/api/gym-api";
import { isInForeground, subscribeForeground } from "@/platform/device/application-state";
import { keepAwake, releaseAwake } from "@/platform/device/keep-awake";
import { defaultBranchChoice } from "@/ui/forms/default-branch-choice";
import { useLiveAnswer } from "@/ui/loading/use-live-answer";
import { createDisplayController, type DisplayView } from "./display-controller";
import { heldChallenge, initialGymDisplayState, shouldKeepDisplayAwake } from "./gym-display-rules";
import { gymDisplayStageView, serverTimeMs } from "./gym-display-times";

const AWAKE_TAG = "tovrek-gym-display";

/** The display of one gym's branch, with what its screen needs to offer one. */
export function useGymDisplay(businessId: string) {
  // The context says whether the caller may record here at all; each open reads it anew. A branch that has closed leaves the choice with
  // the open that is refused for it.
  const { answer: load, reload } = useLiveAnswer(
    () =>
      readApiOutcome(async () => {
        const api = gymApi(businessId);
        const [branches] = await Promise.all([api.branches.list(), api.attendanceVisits.context()]);
        return branches;
      }),
    [businessId],
  );
  const branches = load.status === "ready" ? load.data : null;
  const [chosenId, setChosenId] = useState("");
  const branchId = branches ? defaultBranchChoice(branches, chosenId) : "";

  const [view, setView] = useState<DisplayView>({ state: initialGymDisplayState, names: null, serverSkewMs: 0 });
  /** By this phone's monotonic clock: that of the newest view, then each second while a code is shown. */
  const [nowMs, setNowMs] = useState(0);
  const [display] = useState(() =>
    createDisplayController({
      readApi: () => gymApi(businessId),
      appActive: isInForeground(),
      onChange(changed) {
        setView(changed);
        setNowMs(performance.now());
      },
    }),
  );
  useEffect(() => display.setBranch(branchId), [display, branchId]);
  useEffect(() => subscribeForeground(display.setAppActive), [display]);
  useFocusEffect(
    useCallback(() => {
      display.focus();
      return display.blur;
    }, [display]),
  );

  const { state, names, serverSkewMs } = view;
  useKeptAwake(shouldKeepDisplayAwake(state));
  const token = heldChallenge(state)?.token;
  useEffect(() => {
    if (!token) return;
    const timer = setInterval(() => setNowMs(performance.now()), 1000);
    return () => clearInterval(timer);
  }, [token]);
  return {
    isLoading: load.status === "loading",
    reload,
    branches,
    branch: branches?.find(({ id }) => id === branchId) ?? null,
    state,
    names,
    stage: gymDisplayStageView(state, serverTimeMs(nowMs, serverSkewMs)),
    chooseBranch(id: string) {
      display.chooseBranch(id);
      setChosenId(id);
    },
    open: display.open,
    rotate: display.rotate,
    close: display.close,
  };
}

export type GymDisplay = ReturnType<typeof useGymDisplay>;

function useKeptAwake(isNeeded: boolean): void {
  useEffect(() => {
    if (!isNeeded) return;
    const ignore = () => undefined;
    keepAwake(AWAKE_TAG).catch(ignore);
    return () => void releaseAwake(AWAKE_TAG).catch(ignore);
  }, [isNeeded]);
}
