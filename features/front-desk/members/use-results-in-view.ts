import type { FlashListRef } from "@shopify/flash-list";
import { useRef } from "react";
import type { HostInstance } from "react-native";
import type { LocalMember } from "@/data/local/readers";

const ROW_HEIGHT = 60;

/** On a low screen, or with large text, the list's head fills it: a search then moves its results up, below the search box. */
export function useResultsInView() {
  const list = useRef<FlashListRef<LocalMember>>(null);
  const head = useRef<HostInstance>(null);
  const searchBox = useRef<HostInstance>(null);
  const showResults = () => {
    const [whole, box] = [head, searchBox].map(({ current }) => current?.getBoundingClientRect());
    if (!list.current || !whole || !box || whole.height + ROW_HEIGHT <= list.current.getWindowSize().height) return;
    list.current.scrollToOffset({ offset: box.top - whole.top, animated: false });
  };
  return { list, head, searchBox, showResults };
}
