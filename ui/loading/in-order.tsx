import { Children, createContext, type ReactNode, use, useCallback, useEffect, useLayoutEffect, useMemo, useState } from "react";
import { StyleSheet, View } from "react-native";

/** Tells the part around it that something is still to come there; gives what ends that. */
type Await = () => () => void;

const AwaitContext = createContext<Await | null>(null);

const SeenContext = createContext(true);

/** False in an `InOrder` while something above is awaited: for what is drawn elsewhere than where it stands. */
export const useIsSeen = (): boolean => use(SeenContext);

/** While this is so, what stands below in an `InOrder` waits unseen, for a moment. */
export function useAwaited(isAwaited: boolean): void {
  const begin = use(AwaitContext);
  useLayoutEffect(() => (isAwaited ? begin?.() : undefined), [begin, isAwaited]);
}

/** Long enough for reads that are answered one soon after the other. */
const MOMENT_MS = 1500;

/**
 * Parts that load each on their own appear from the top down: one that is ready waits a moment for those above it, so that nothing
 * moves under the finger. What has once been seen stays.
 */
export function InOrder({ children }: { children: ReactNode }) {
  const draw = useInOrder();
  return Children.map(children, (part, place) => draw(part, place));
}

/** The same for parts that do not stand side by side: each is drawn with its place in the order. */
export function useInOrder(): (part: ReactNode, place: number) => ReactNode {
  const [awaited, setAwaited] = useState<readonly number[]>([]);
  const begin = useCallback((place: number) => {
    setAwaited((places) => [...places, place]);
    return () => setAwaited((places) => places.filter((_, index) => index !== places.indexOf(place)));
  }, []);
  return (part, place) => (
    <Part place={place} isNext={awaited.every((other) => other >= place)} isReady={!awaited.includes(place)} begin={begin}>
      {part}
    </Part>
  );
}

type PartProps = {
  place: number;
  /** Nothing above it is awaited. */
  isNext: boolean;
  /** Nothing in it is awaited. */
  isReady: boolean;
  begin: (place: number) => () => void;
  children: ReactNode;
};

function Part({ place, isNext, isReady, begin, children }: PartProps) {
  const [isDrawn, setIsDrawn] = useState(false);
  const [isSeen, setIsSeen] = useState(place === 0);
  // By then those that were drawn together have told what they wait for, and nobody has seen any of them.
  useLayoutEffect(() => setIsDrawn(true), []);
  const [hasWaited, setHasWaited] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setHasWaited(true), MOMENT_MS);
    return () => clearTimeout(timer);
  }, []);
  if (isDrawn && !isSeen && (isNext || (hasWaited && isReady))) setIsSeen(true);
  const isSeenAround = useIsSeen();
  const beginAround = use(AwaitContext);
  const beginHere = useMemo<Await>(
    () => () => {
      const ends = [beginAround?.(), begin(place)];
      return () => {
        for (const end of ends) end?.();
      };
    },
    [beginAround, begin, place],
  );
  return (
    <View style={isSeen ? styles.seen : styles.waiting}>
      <SeenContext value={isSeen && isSeenAround}>
        <AwaitContext value={beginHere}>{children}</AwaitContext>
      </SeenContext>
    </View>
  );
}

const styles = StyleSheet.create({
  // The column lays out what a part draws as if it stood there by itself, also where that is nothing.
  seen: { display: "contents" },
  waiting: { display: "none" },
});
