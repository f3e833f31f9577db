import { useRef } from "react";
import { subscribeSaves } from "@/api/saves";
import { subscribeForeground } from "@/platform/device/application-state";
import { askUntilAnswered } from "@/platform/network/ask-again";
import { subscribeNetworkState } from "@/platform/network/network-state";
import { subscribeAnswered } from "@/platform/network/silent-connection";
import { useInFront } from "@/platform/page/in-front";
import { useLatest } from "./latest";
import { subscribeNewDay } from "./new-day";

/**
 * Reads again what may be out of date, for as long as the screen is in front: when a save or a sync has ended, at midnight, and when the
 * screen or the application comes back to the front.
 */
export function useOutdated(reread: (since?: number) => Promise<unknown>): void {
  const latest = useLatest(reread);
  const wasShown = useRef(false);
  useInFront(() => {
    const readAgain = (since?: number) => latest.current(since);
    // The first time is the section's own first read.
    if (wasShown.current) void readAgain();
    wasShown.current = true;
    const onReturn = (isInFront: boolean) => isInFront && void readAgain();
    return endAll([subscribeSaves(readAgain), subscribeForeground(onReturn), subscribeNewDay(readAgain)]);
  });
}

/**
 * Reads again what got no answer, for as long as it stands in front: at once when the network is back or somebody else is answered,
 * and else now and then, unless it `onlyFollows` others. `readAgain` may give whether it was answered.
 */
export function useAnsweredAgain(readAgain: () => unknown, isUnanswered: boolean, onlyFollows = false): void {
  const latest = useLatest(readAgain);
  const begin = () => {
    const ask = () => latest.current();
    const ends = [subscribeAnswered(ask), subscribeNetworkState(({ connected }) => connected && ask())];
    if (!onlyFollows) ends.push(askUntilAnswered(async () => (await ask()) === true));
    return endAll(ends);
  };
  useInFront(isUnanswered ? begin : null);
}

const endAll = (ends: readonly (() => void)[]) => () => {
  for (const end of ends) end();
};
