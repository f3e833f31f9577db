import { NavigationContext } from "expo-router/react-navigation";
import { use, useEffect, useRef } from "react";
import { subscribeSaves } from "@/api/saves";
import { subscribeForeground } from "@/platform/device/application-state";
import { subscribeNetworkState } from "@/platform/network/network-state";
import { subscribeAnswered } from "@/platform/network/silent-connection";
import { useLatest } from "./latest";

/**
 * Reads again what may be out of date, for as long as the screen is in front: when a save has ended, and when the screen or the
 * application comes back to the front. Also tells when the network answers again, for a read that got no answer.
 */
export function useOutdated(reread: () => Promise<unknown>, onAnswered: () => void): void {
  const latest = useLatest({ reread, onAnswered });
  const wasShown = useRef(false);
  useInFront(() => {
    const readAgain = () => latest.current.reread();
    // The first time is the section's own first read.
    if (wasShown.current) void readAgain();
    wasShown.current = true;
    return endAll([
      subscribeSaves(readAgain),
      subscribeForeground((isInFront) => isInFront && void readAgain()),
      subscribeReachable(() => latest.current.onAnswered()),
    ]);
  });
}

/** For a read that never repeats by itself: asks again once the network answers, as long as there was no answer. */
export function useAnsweredAgain(readAgain: () => unknown, isUnanswered: boolean): void {
  const latest = useLatest(readAgain);
  useEffect(() => (isUnanswered ? subscribeReachable(() => latest.current()) : undefined), [isUnanswered, latest]);
}

/** An answer tells it, and the phone's own state where nobody is asking. */
function subscribeReachable(listener: () => void): () => void {
  return endAll([subscribeAnswered(listener), subscribeNetworkState(({ connected }) => connected && listener())]);
}

const endAll = (ends: readonly (() => void)[]) => () => {
  for (const end of ends) end();
};

/** Runs while the screen is in front; what stands in no navigator always is. */
function useInFront(begin: () => () => void): void {
  const navigation = use(NavigationContext);
  const latest = useLatest(begin);
  useEffect(() => {
    let end: (() => void) | undefined;
    const come = () => {
      end ??= latest.current();
    };
    const leave = () => {
      end?.();
      end = undefined;
    };
    if (!navigation || navigation.isFocused()) come();
    const stops = navigation ? [navigation.addListener("focus", come), navigation.addListener("blur", leave)] : [];
    return endAll([...stops, leave]);
  }, [navigation, latest]);
}
