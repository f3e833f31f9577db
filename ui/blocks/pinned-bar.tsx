import {
  createContext,
  Fragment,
  type ReactElement,
  type ReactNode,
  use,
  useCallback,
  useEffect,
  useId,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from "react";
import { type HostInstance, type LayoutChangeEvent, StyleSheet, View } from "react-native";
import { spacingTokens } from "@/ui/theme/tokens";
import { StatusLine } from "./status-line";

type Bar = ReactElement<{ children?: ReactNode }>;

type BarPlace = {
  /**
   * Scrolls as far as needed to have all of a view on the screen. "top" is for what leads to rows below it: on a low screen,
   * or with large text, it moves up to make room for them.
   */
  reveal: (view: HostInstance | null, place?: "top") => void;
  /** The field that is being typed in: it stays in view when the keyboard comes up. Null once there is none. */
  keepInView: (field: HostInstance | null) => void;
  /** Draws something at the place's end, below what scrolls. Its key tells one bar from the next. */
  pin: (bar: Bar | null) => void;
  /** Says something there, above the bar, where it moves nothing that scrolls; once, however many say it. Gives what ends that. */
  say: (message: string) => () => void;
};

/** Given by each screen and sheet to its content. */
export const BarPlaceContext = createContext<BarPlace | null>(null);

const ROW_HEIGHT = 60;

/** What a long message in the bar leaves of the column: room for a field with its label in large text. */
export const LEAST_COLUMN = 112;

/**
 * What a screen or sheet needs to be such a place: `column` is what scrolls, `viewport` belongs to the part of it that is seen,
 * and `said` and the children of `bar` are to be drawn below. `scrollTo` must stay the same function.
 */
export function useBarPlace(scrollTo: (y: number) => void) {
  const column = useRef<HostInstance>(null);
  const viewport = useRef<HostInstance>(null);
  const [bar, setBar] = useState<Bar | null>(null);
  const [messages, setMessages] = useState<readonly string[]>([]);
  const say = useCallback((message: string) => {
    setMessages((held) => [...held, message]);
    return () => setMessages((held) => held.filter((_, index) => index !== held.indexOf(message)));
  }, []);
  const reveal = useCallback(
    (view: HostInstance | null, place?: "top") => {
      // What has gone measures nothing, also a field that was typed in to the last.
      if (!view?.isConnected) return;
      const [item, whole, seen] = [view, column.current, viewport.current].map((part) => part?.getBoundingClientRect());
      if (!item || !whole || !seen) return;
      if (place === "top") return whole.height + ROW_HEIGHT > seen.height ? scrollTo(item.top - whole.top - spacingTokens.lg) : undefined;
      if (item.top >= seen.top && item.bottom <= seen.bottom) return;
      const fromBelow = item.top >= seen.top && item.height <= seen.height;
      // iPhones scroll beyond the start, too, and stay there.
      scrollTo(fromBelow ? item.bottom - whole.top - seen.height + spacingTokens.lg : Math.max(0, item.top - whole.top - spacingTokens.sm));
    },
    [scrollTo],
  );
  const typedIn = useRef<HostInstance>(null);
  const place = useMemo(() => {
    const keepInView = (field: HostInstance | null) => {
      typedIn.current = field;
      reveal(field);
    };
    return { reveal, keepInView, pin: setBar, say };
  }, [reveal, say]);
  const seenHeight = useRef(0);
  const onLayout = useCallback(
    ({ nativeEvent }: LayoutChangeEvent) => {
      const [field, seen] = [typedIn.current, viewport.current].map((part) => part?.getBoundingClientRect());
      // Phones leave it the cursor while somebody scrolls on to what stands elsewhere.
      if (field && seen && field.bottom > seen.top && field.top < seen.top + seenHeight.current) reveal(typedIn.current);
      seenHeight.current = nativeEvent.layout.height;
    },
    [reveal],
  );
  const said = messages[0] ? <StatusLine message={messages[0]} /> : null;
  return { place, bar, said, column, viewport: { ref: viewport, onLayout } };
}

/**
 * A bar whose children stand at the end of the screen or sheet for as long as it is drawn, outside the content's providers. The
 * last one is the main action: a sheet draws its way out beside it.
 */
export function PinnedBar({ children }: { children: ReactNode }) {
  const place = use(BarPlaceContext);
  if (!place) throw new Error("A PinnedBar needs a screen or sheet around it.");
  const { pin } = place;
  const id = useId();
  useLayoutEffect(() => pin(<Fragment key={id}>{children}</Fragment>), [pin, id, children]);
  useLayoutEffect(() => () => pin(null), [pin]);
  return null;
}

export function useReveal(): BarPlace["reveal"] {
  return use(BarPlaceContext)?.reveal ?? stayInPlace;
}

function stayInPlace(): void {}

type RevealedProps = {
  /** False for as long as there is nothing to show yet. */
  when?: boolean;
  /** What it tells: with each new one it comes into view again. */
  news?: string;
  children: ReactNode;
};

/** Comes into view as soon as it appears, wherever the column stands. */
export function Revealed({ when = true, news, children }: RevealedProps) {
  const view = useRef<HostInstance>(null);
  const reveal = useReveal();
  // biome-ignore lint/correctness/useExhaustiveDependencies: news is what brings it into view again.
  useEffect(() => {
    if (!when) return;
    // By then the bar below has come or gone, which changes what there is to see.
    const drawn = requestAnimationFrame(() => reveal(view.current));
    return () => cancelAnimationFrame(drawn);
  }, [reveal, when, news]);
  return (
    <View ref={view} style={styles.revealed}>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({ revealed: { gap: spacingTokens.md } });
