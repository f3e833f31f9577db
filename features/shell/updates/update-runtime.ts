/*
 * Joins the state of the update service with the steps that a screen's own buttons start, and
 * hands the result to `describeUpdates`. A press on the check button moves the own step from
 * "none" to "check", on to "download" if something is found, and back to "none" with an outcome.
 * The facts are put together anew on each render, so the view follows both sources.
 */
import { useState } from "react";
import { appUpdatesEnabled, checkForAppUpdate, fetchAppUpdate, restartIntoAppUpdate, useAppUpdateState } from "@/platform/device/app-updates";
import { applicationConfig } from "@/platform/device/build-settings";
import { describeUpdates, type UpdateFacts, type UpdateView } from "./describe-updates";

type OwnStep = { step: "none" | "check" | "download"; manual: UpdateFacts["manual"]; failure: Error | null };

type UpdateActions = { checkForUpdates: () => Promise<void>; restart: () => Promise<void> };

/** The service's state is everybody's; a press on a button and what came of it stay with the screen that has the button. */
export function useUpdateRuntime(): { facts: UpdateFacts; appVersion: string } & UpdateActions {
  const service = useAppUpdateState();
  const [own, setOwn] = useState<OwnStep>({ step: "none", manual: "none", failure: null });
  // Also sets the step back to "none", without which no further check could start. A reason that
  // isn't an `Error` is wrapped, because the view reads its `message`.
  const fail = (reason: unknown) => setOwn({ step: "none", manual: "failed", failure: reason instanceof Error ? reason : new Error(String(reason)) });

  return {
    facts: {
      enabled: appUpdatesEnabled,
      isChecking: service.isChecking || own.step === "check",
      isDownloading: service.isDownloading || own.step === "download",
      isUpdateAvailable: service.isUpdateAvailable,
      isUpdatePending: service.isUpdatePending,
      checkError: service.checkError ?? own.failure,
      downloadError: service.downloadError ?? null,
      downloadProgress: service.downloadProgress ?? null,
      running: {
        isEmbeddedLaunch: service.currentlyRunning.isEmbeddedLaunch,
        updateId: service.currentlyRunning.updateId ?? null,
        createdAt: service.currentlyRunning.createdAt ?? null,
      },
      manual: own.manual,
    },
    appVersion: applicationConfig.version,
    async checkForUpdates() {
      // A check already started from this screen, or its download, must end before another begins.
      if (!appUpdatesEnabled || own.step !== "none") return;
      // Clears the outcome of the last press, so that an old failure doesn't come back when this
      // check ends well.
      setOwn({ step: "check", manual: "none", failure: null });
      try {
        const found = await checkForAppUpdate();
        if (found) {
          setOwn({ step: "download", manual: "none", failure: null });
          await fetchAppUpdate();
        }
        // After a find the outcome is "none", not "up-to-date": what shows next depends on the
        // service's own flags, such as a waiting update.
        setOwn({ step: "none", manual: found ? "none" : "up-to-date", failure: null });
      } catch (reason) {
        // A failed download lands here as well, and its reason is told through `checkError` unless
        // the service has an error of its own.
        fail(reason);
      }
    },
    async restart() {
      // A failed restart is caught and kept as the outcome; while the update still waits, the
      // phase remains "ready" and the restart can be tried again.
      if (appUpdatesEnabled) await restartIntoAppUpdate().catch(fail);
    },
  };
}

export function useAppUpdates(): UpdateView & UpdateActions {
  const { facts, appVersion, checkForUpdates, restart } = useUpdateRuntime();
  return { ...describeUpdates(facts, appVersion), checkForUpdates, restart };
}
