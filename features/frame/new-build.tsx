import { usePathname } from "expo-router";
import { useEffect } from "react";
import { areSavesHeld } from "@/api/held-saves";
import { confirmDialog } from "@/platform/page/confirm-dialog";
import { loadAnew } from "@/platform/page/screen-code";
import { isSomethingEntered } from "@/ui/forms/screen-entries";
import { loadScreen } from "./load-screens";

/** In a browser, a new build takes away the screens that were not opened before. Whoever opens one gets the new build with it. */
export function NewBuild(): null {
  const pathname = usePathname();
  useEffect(() => {
    let isInFront = true;
    void loadScreen(pathname).then((isHere) => {
      if (!isHere && isInFront) void openInNewBuild();
    });
    return () => {
      isInFront = false;
    };
  }, [pathname]);
  return null;
}

const UNSAVED = {
  title: "Load the newer version?",
  message: "This screen comes with a newer version. What you have entered and not saved yet is lost when it loads.",
  confirmLabel: "Load it now",
  cancelLabel: "Not now",
  destructive: true,
};

let isAsking = false;

/** Loads the new build at a path, or where the application stands. Asks before where something would be lost. */
export async function openInNewBuild(path?: string): Promise<void> {
  if (isAsking) return;
  isAsking = true;
  if ((!areSavesHeld() && !isSomethingEntered()) || (await confirmDialog(UNSAVED))) await loadAnew(path);
  isAsking = false;
}
