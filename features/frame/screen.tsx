import type { FlashListRef } from "@shopify/flash-list";
import {
  type ComponentProps,
  createContext,
  Fragment,
  type ReactElement,
  type ReactNode,
  use,
  useCallback,
  useId,
  useLayoutEffect,
  useRef,
  useState,
} from "react";
import { KeyboardAvoidingView, ScrollView, type ScrollViewInstance, StyleSheet, View } from "react-native";
import { HeadingRow } from "@/ui/blocks/heading-row";
import { BarPlaceContext, LEAST_COLUMN, useBarPlace } from "@/ui/blocks/pinned-bar";
import { VirtualList } from "@/ui/blocks/virtual-list";
import { useInOrder, useIsSeen } from "@/ui/loading/in-order";
import { PullRefreshControl } from "@/ui/loading/pull-refresh-control";
import { ScreenRefreshProvider, useScreenRefreshState } from "@/ui/loading/screen-refresh";
import { Note } from "@/ui/text/note";
import { useThemeColors } from "@/ui/theme/theme";
import { spacingTokens } from "@/ui/theme/tokens";
import { useScreenEnd } from "./bottom-bar";
import { SafePlace } from "./safe-place";
import { createSlot, Filled, type Slot } from "./slot";

type ScreenProps = {
  title: string;
  intro?: string;
  /** Stands at the title's right: the bell. */
  beside?: ReactNode;
  /** Fixed for the screen's life. A form has no pull to refresh, since that could cost entries; a list may hold one `Rows`. */
  kind?: "page" | "form" | "list";
  children: ReactNode;
};

/** What every screen stands in: its heading and content in one column that scrolls, above the keyboard and a bar that stays in view. */
export function Screen({ title, intro, beside, kind = "page", children }: ScreenProps) {
  const colors = useThemeColors();
  const Column = kind === "list" ? ListColumn : kind === "form" ? FormColumn : PageColumn;
  return (
    <KeyboardAvoidingView role="main" behavior="padding" style={[styles.screen, { backgroundColor: colors.background }]}>
      <SafePlace>
        <ScreenRefreshProvider>
          <Column>
            <HeadingRow kind="title" level={1} text={title} gap={spacingTokens.md} style={styles.heading}>
              {beside}
            </HeadingRow>
            {intro ? <Note text={intro} /> : null}
            {children}
          </Column>
        </ScreenRefreshProvider>
      </SafePlace>
    </KeyboardAvoidingView>
  );
}

/** One pull reloads every section that offers it. */
function PageColumn({ children }: { children: ReactNode }) {
  return <ScrollingColumn refreshControl={<PullRefreshControl {...usePull()} />}>{children}</ScrollingColumn>;
}

function FormColumn({ children }: { children: ReactNode }) {
  return <ScrollingColumn>{children}</ScrollingColumn>;
}

function usePull() {
  const { active, refreshing, onRefresh } = useScreenRefreshState();
  return { enabled: active, refreshing, onRefresh };
}

function ScrollingColumn({ refreshControl, children }: Pick<ComponentProps<typeof ScrollView>, "refreshControl"> & { children: ReactNode }) {
  const scroller = useRef<ScrollViewInstance>(null);
  const { place, column, viewport, ...end } = useBarPlace(useCallback((y) => scroller.current?.scrollTo({ y, animated: false }), []));
  const { bottomBar, paddingBottom } = useScreenEnd(end);
  return (
    <>
      <View {...viewport} style={styles.viewport}>
        <ScrollView ref={scroller} keyboardShouldPersistTaps="handled" refreshControl={refreshControl}>
          <View ref={column} style={[styles.column, { paddingBottom }]}>
            <BarPlaceContext value={place}>{children}</BarPlaceContext>
          </View>
        </ScrollView>
      </View>
      {bottomBar}
    </>
  );
}

type RowsOnly<Item> = Pick<ComponentProps<typeof VirtualList<Item>>, "data" | "renderItem" | "keyExtractor" | "extraData"> & {
  /** Rows that come or go above those in view do not move them: for lists that change by themselves. */
  keepPlace?: boolean;
};

type RowsProps<Item> = RowsOnly<Item> & { ListEmptyComponent?: ReactElement; ListFooterComponent?: ReactElement | null; onEndReached?: () => void };

// The list only hands the rows back to the functions that came with them.
// biome-ignore lint/suspicious/noExplicitAny: one list draws rows of every type
type AnyRows = RowsOnly<any> & { id: string };

type RowsPlace = {
  show: (rows: AnyRows | null) => void;
  /** They change more often than the rows, and each change of the rows has the whole list measured. */
  empty: Slot;
  footer: Slot;
  end: { onReached?: () => void };
};

const RowsContext = createContext<RowsPlace | null>(null);

/** The list is there from the start, so that rows which arrive behind a gate rebuild nothing. */
function ListColumn({ children }: { children: ReactNode }) {
  const list = useRef<FlashListRef<unknown>>(null);
  const [rows, show] = useState<AnyRows | null>(null);
  const [rowsPlace] = useState<RowsPlace>(() => ({ show, empty: createSlot(), footer: createSlot(), end: {} }));
  const { place, column, viewport, ...end } = useBarPlace(useCallback((offset) => list.current?.scrollToOffset({ offset, animated: false }), []));
  const { bottomBar, paddingBottom } = useScreenEnd(end);
  const pull = usePull();
  const inOrder = useInOrder();
  return (
    <>
      <View {...viewport} style={styles.viewport}>
        <BarPlaceContext value={place}>
          <VirtualList
            ref={list}
            data={NO_ROWS}
            renderItem={drawNothing}
            {...rows}
            ListHeaderComponent={
              <View ref={column} style={styles.listHead}>
                <RowsContext value={rowsPlace}>{inOrder(children, 0)}</RowsContext>
              </View>
            }
            ListEmptyComponent={<Filled slot={rowsPlace.empty} />}
            ListFooterComponent={<Fragment key={rows?.id}>{inOrder(<Filled slot={rowsPlace.footer} />, 1)}</Fragment>}
            onEndReached={() => rowsPlace.end.onReached?.()}
            onEndReachedThreshold={0.5}
            keyboardShouldPersistTaps="handled"
            maintainVisibleContentPosition={rows?.keepPlace ? undefined : KEEP_HEADER}
            refreshControl={<PullRefreshControl {...pull} />}
            contentContainerStyle={{ ...styles.list, paddingBottom }}
          />
        </BarPlaceContext>
      </View>
      {bottomBar}
    </>
  );
}

const NO_ROWS: readonly unknown[] = [];
const drawNothing = () => null;

/** Following a row into the next result would take the heading out of view. */
const KEEP_HEADER = { disabled: true };

/** The rows of a list screen, drawn below all its other content and outside the content's providers. */
export function Rows<Item>({ data, renderItem, keyExtractor, extraData, keepPlace, ListEmptyComponent, ListFooterComponent, onEndReached }: RowsProps<Item>) {
  const place = use(RowsContext);
  if (!place) throw new Error('Rows need a Screen of kind="list" around them.');
  const { show, empty, footer, end } = place;
  const id = useId();
  const isSeen = useIsSeen();
  useLayoutEffect(
    () => show(isSeen ? { id, data, renderItem, keyExtractor, extraData, keepPlace } : null),
    [show, isSeen, id, data, renderItem, keyExtractor, extraData, keepPlace],
  );
  useLayoutEffect(() => empty.fill(isSeen && ListEmptyComponent), [empty, isSeen, ListEmptyComponent]);
  useLayoutEffect(() => footer.fill(isSeen && ListFooterComponent), [footer, isSeen, ListFooterComponent]);
  useLayoutEffect(() => {
    end.onReached = onEndReached;
  }, [end, onEndReached]);
  useLayoutEffect(
    () => () => {
      show(null);
      empty.fill(null);
      footer.fill(null);
      end.onReached = undefined;
    },
    [show, empty, footer, end],
  );
  return null;
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  viewport: { flex: 1, minHeight: LEAST_COLUMN },
  column: { width: "100%", maxWidth: 640, alignSelf: "center", gap: spacingTokens.md, padding: spacingTokens.lg },
  list: { width: "100%", maxWidth: 640, alignSelf: "center", paddingHorizontal: spacingTokens.lg },
  listHead: { gap: spacingTokens.md, paddingTop: spacingTokens.lg },
  heading: { minHeight: 44, alignContent: "center" },
});
