import { NavigationContext } from "expo-router/react-navigation";
import { createContext, type RefObject, use, useCallback, useEffect, useRef } from "react";

/** False in a sheet that is closing: it is still drawn for a moment, but nobody can read it any more. */
export const IsOpenContext = createContext(true);

/** For what comes late: whether the component is still there, though perhaps behind another screen. */
export function useIsShown(): RefObject<boolean> {
  const isOpen = use(IsOpenContext);
  const isShown = useRef(false);
  useEffect(() => {
    isShown.current = isOpen;
    return () => {
      isShown.current = false;
    };
  }, [isOpen]);
  return isShown;
}

/** For what comes late: whether anybody can read there what the component says. The same function for the life of the component. */
export function useIsInFront(): () => boolean {
  const isShown = useIsShown();
  const navigation = use(NavigationContext);
  return useCallback(() => isShown.current && (navigation?.isFocused() ?? true), [isShown, navigation]);
}

/** Runs while the screen is in front, for as long as there is something to run; what stands in no navigator always is. */
export function useInFront(begin: (() => () => void) | null): void {
  const navigation = use(NavigationContext);
  const latest = useRef(begin);
  useEffect(() => {
    latest.current = begin;
  });
  const isWanted = begin !== null;
  useEffect(() => {
    if (!isWanted) return;
    let end: (() => void) | undefined;
    const come = () => {
      end ??= latest.current?.();
    };
    const leave = () => {
      end?.();
      end = undefined;
    };
    if (!navigation || navigation.isFocused()) come();
    const stops = navigation ? [navigation.addListener("focus", come), navigation.addListener("blur", leave)] : [];
    return () => {
      for (const stop of [...stops, leave]) stop();
    };
  }, [navigation, isWanted]);
}
