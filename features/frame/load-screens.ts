import { ctx } from "expo-router/_ctx";
import { keepFilesOffline } from "@/platform/page/offline-files";
import { fetchesScreens, whenGone } from "@/platform/page/screen-code";
import { routeFilesOf } from "./route-files";

/**
 * Brings the code of a path's screen and of its frames at once. The router alone fetches one after the other, and shows each
 * 300 ms after the last. False as `comes` says it.
 */
export async function loadScreen(path: string): Promise<boolean> {
  return !fetchesScreens || comes(load(routeFilesOf(path, ctx.keys())));
}

/** False when code that is being loaded is gone with an old build: `openInNewBuild` then helps. */
export function comes(loading: Promise<unknown>): Promise<boolean> {
  return Promise.race([loading.then(() => true), whenGone().then(() => false)]);
}

/** The screens that Today leads to without a network, and the frames around every screen: without them no link could be followed. */
const NEEDED_OFFLINE = /^\.\/staff\/live\/(.*_layout|\(tabs\)\/members\/.*|payments\/.*|needs-attention|display)\.tsx$/;

/** For the moment at which the gym's copy is on this device, so that its screens are too. */
export async function loadFrontDesk(): Promise<void> {
  keepFilesOffline();
  if (fetchesScreens) await load(ctx.keys().filter((file: string) => NEEDED_OFFLINE.test(file)));
}

async function load(files: readonly string[]): Promise<void> {
  await Promise.allSettled(files.map((file) => ctx(file)));
}
