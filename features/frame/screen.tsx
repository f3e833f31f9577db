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
  const { place, bar, column, viewport } = useBarPlace(useCallback((y) => scroller.current?.scrollTo({ y, animated: false }), []));
  const { bottomBar, paddingBottom } = useScreenEnd(bar);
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

type RowsProps<Item> = Pick<
  ComponentProps<typeof VirtualList<Item>>,
  "data" | "renderItem" | "keyExtractor" | "extraData" | "ListEmptyComponent" | "onEndReached"
> & {
  ListFooterComponent?: ReactElement | null;
  /** Rows that come or go above those in view do not move them: for lists that change by themselves. */
  keepPlace?: boolean;
};

// The list only hands the rows back to the functions that came with them.
// biome-ignore lint/suspicious/noExplicitAny: one list draws rows of every type
type AnyRows = RowsProps<any> & { id: string };

const RowsContext = createContext<((rows: AnyRows | null) => void) | null>(null);

/** The list is there from the start, so that rows which arrive behind a gate rebuild nothing. */
function ListColumn({ children }: { children: ReactNode }) {
  const list = useRef<FlashListRef<unknown>>(null);
  const [rows, setRows] = useState<AnyRows | null>(null);
  const { place, bar, column, viewport } = useBarPlace(useCallback((offset) => list.current?.scrollToOffset({ offset, animated: false }), []));
  const { bottomBar, paddingBottom } = useScreenEnd(bar);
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
                <RowsContext value={setRows}>{inOrder(children, 0)}</RowsContext>
              </View>
            }
            ListFooterComponent={rows?.ListFooterComponent && <Fragment key={rows.id}>{inOrder(rows.ListFooterComponent, 1)}</Fragment>}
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
export function Rows<Item>({ data, renderItem, keyExtractor, extraData, ListEmptyComponent, ListFooterComponent, onEndReached, keepPlace }: RowsProps<Item>) {
  const show = use(RowsContext);
  if (!show) throw new Error('Rows need a Screen of kind="list" around them.');
  const id = useId();
  const isSeen = useIsSeen();
  useLayoutEffect(
    () => show(isSeen ? { id, data, renderItem, keyExtractor, extraData, ListEmptyComponent, ListFooterComponent, onEndReached, keepPlace } : null),
    [show, isSeen, id, data, renderItem, keyExtractor, extraData, ListEmptyComponent, ListFooterComponent, onEndReached, keepPlace],
  );
  useLayoutEffect(() => () => show(null), [show]);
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
