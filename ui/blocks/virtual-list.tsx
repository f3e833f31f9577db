import type { FlashListProps, FlashListRef } from "@shopify/flash-list";
// The package's own entry brings its measurements along.
import { FlashList } from "@shopify/flash-list/dist/FlashList";
import type { Ref } from "react";
import { ListScrollView } from "@/platform/page/list-scroll-view";

type VirtualListProps<Item> = Pick<
  FlashListProps<Item>,
  | "data"
  | "renderItem"
  | "keyExtractor"
  | "overrideItemLayout"
  | "ListHeaderComponent"
  | "ListEmptyComponent"
  | "ListFooterComponent"
  | "onEndReached"
  | "onEndReachedThreshold"
  | "extraData"
  | "contentContainerStyle"
  | "style"
  | "scrollEnabled"
  | "nestedScrollEnabled"
  | "showsVerticalScrollIndicator"
  | "testID"
  | "refreshControl"
  | "keyboardShouldPersistTaps"
  | "maintainVisibleContentPosition"
> & { ref?: Ref<FlashListRef<Item>> };

/** How far beyond the view rows are drawn, in points. As much as on phones; browsers would draw twice that, and answer a new choice later. */
const DRAWN_BEYOND = 250;

/** Long lists: only the rows in view exist. Inside another scrolling view it needs a height of its own, not only a largest one. */
export function VirtualList<Item>(props: VirtualListProps<Item>) {
  return (
    <FlashList
      ref={props.ref}
      data={props.data}
      renderItem={props.renderItem}
      keyExtractor={props.keyExtractor}
      drawDistance={DRAWN_BEYOND}
      renderScrollComponent={ListScrollView}
      overrideItemLayout={props.overrideItemLayout}
      ListHeaderComponent={props.ListHeaderComponent}
      ListEmptyComponent={props.ListEmptyComponent}
      ListFooterComponent={props.ListFooterComponent}
      onEndReached={props.onEndReached}
      onEndReachedThreshold={props.onEndReachedThreshold}
      extraData={props.extraData}
      contentContainerStyle={props.contentContainerStyle}
      style={props.style && [ownHeight, props.style]}
      scrollEnabled={props.scrollEnabled}
      nestedScrollEnabled={props.nestedScrollEnabled}
      showsVerticalScrollIndicator={props.showsVerticalScrollIndicator}
      testID={props.testID}
      refreshControl={props.refreshControl}
      keyboardShouldPersistTaps={props.keyboardShouldPersistTaps}
      maintainVisibleContentPosition={props.maintainVisibleContentPosition}
    />
  );
}

/** The list would else fill its place, which in a browser is as high as all its rows. */
const ownHeight = { flexGrow: 0, flexBasis: "auto" } as const;
