import { router } from "expo-router";
import { loadScreen } from "./load-screens";

type Path = "/" | "/gate" | "/setup" | "/staff/live" | "/staff/login" | "/terms" | "/waiting" | "/welcome";

let wanted: Path | null = null;

/** Puts a screen in place of the one in front once its code is there: the router alone would show an empty one until then. */
export async function openScreen(path: Path): Promise<void> {
  wanted = path;
  await loadScreen(path);
  if (wanted === path) router.replace(path);
}
