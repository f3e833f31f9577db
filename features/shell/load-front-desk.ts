import { ctx } from "expo-router/_ctx";
import { loadBeforeOffline } from "@/platform/screen-code";

/** The screens that work without a network, and the frames around every screen: without them no link could be followed. */
const NEEDED_OFFLINE = /^\.\/staff\/live\/(.*_layout|\(tabs\)\/members\/.*|payments\/.*|needs-attention)\.tsx$/;

/** For the moment at which the gym's copy is on this device, so that its screens are too. */
export function loadFrontDesk(): void {
  loadBeforeOffline(() => {
    for (const route of ctx.keys()) if (NEEDED_OFFLINE.test(route)) void ctx(route);
  });
}
