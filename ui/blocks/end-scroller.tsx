import { type ReactNode, useRef } from "react";
import { ScrollView, type ScrollViewInstance, type StyleProp, StyleSheet, type ViewStyle } from "react-native";

type EndScrollerProps = { style: StyleProp<ViewStyle>; onHeight?: (height: number) => void; children: ReactNode };

/**
 * Holds what stands at the end of a screen or sheet, below what scrolls. Where a long message leaves too little room for both, it
 * scrolls too, and its buttons stay in view.
 */
export function EndScroller({ style, onHeight, children }: EndScrollerProps) {
  const scroller = useRef<ScrollViewInstance>(null);
  const showButtons = () => scroller.current?.scrollToEnd({ animated: false });
  return (
    <ScrollView
      ref={scroller}
      alwaysBounceVertical={false}
      keyboardShouldPersistTaps="handled"
      onLayout={({ nativeEvent }) => {
        onHeight?.(nativeEvent.layout.height);
        showButtons();
      }}
      onContentSizeChange={showButtons}
      style={[styles.end, style]}
    >
      {children}
    </ScrollView>
  );
}

const styles = StyleSheet.create({ end: { flexGrow: 0, flexShrink: 1, borderTopWidth: 1 } });
