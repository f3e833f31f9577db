import { router } from "expo-router";
import { areSavesHeld } from "@/api/held-saves";
import { loadAnew } from "@/platform/page/screen-code";
import { loadScreen } from "./load-screens";
import { openInNewBuild } from "./new-build";

type Path = "/" | "/gate" | "/setup" | "/staff/live" | "/staff/login" | "/terms" | "/waiting" | "/welcome";

let wanted: Path | null = null;

/** Puts a screen in place of the one in front once its code is there: the router alone would show an empty one until then. */
export async function openScreen(path: Path): Promise<void> {
  wanted = path;
  const isHere = await loadScreen(path);
  if (wanted !== path) return;
  if (isHere) router.replace(path);
  // What is entered in front goes in any case.
  else void (areSavesHeld() ? openInNewBuild(path) : loadAnew(path));
}
