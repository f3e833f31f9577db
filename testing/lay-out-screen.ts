import { act, screen } from "@testing-library/react-native";
import { StyleSheet } from "react-native";
import { loadYoga } from "yoga-layout/load";
import { createLayout, type Frame, type ShadowNode, type Window } from "./phone-bundle/view-layout";

type Part = typeof screen.container;

/** What a phone's own side gives these. */
const SCROLL_VIEW = { flexGrow: 1, flexShrink: 1, overflow: "scroll" };
const NATIVE_NAMES: Record<string, string> = { Text: "RCTText", Modal: "ModalHostView" };

/** A part that hears of its place may change, and with it the places of others. */
const ROUNDS = 4;

/** Places what a screen test has drawn as a phone with this window does, with the phones' own layout engine. */
export async function layOutScreen(window: Window): Promise<(part: Part) => Frame> {
  const yoga = await loadYoga();
  let placed = placeParts(createLayout(yoga, window));
  for (let round = 0; round < ROUNDS; round++) {
    const { parts, frameOf } = placed;
    await act(async () => {
      for (const part of parts) {
        const [content] = part.children;
        part.props.onLayout?.({ nativeEvent: { layout: frameOf(part) }, persist() {} });
        if (typeof content === "object") part.props.onContentSizeChange?.(frameOf(content).width, frameOf(content).height);
      }
    });
    placed = placeParts(createLayout(yoga, window));
  }
  return placed.frameOf;
}

function placeParts(layout: ReturnType<typeof createLayout>) {
  const nodes = new Map<Part, ShadowNode>();
  let tag = 0;
  const nodeOf = (part: Part | string): ShadowNode => {
    tag += 1;
    if (typeof part === "string") return { tag, view: "RCTRawText", props: { text: part }, instance: {}, children: [] };
    const { style, ...props } = part.props;
    const own = { ...(part.type === "RCTScrollView" && SCROLL_VIEW), ...props, ...StyleSheet.flatten(style) };
    const node: ShadowNode = { tag, view: NATIVE_NAMES[part.type] ?? part.type, props: own, instance: {}, children: [] };
    nodes.set(part, node);
    node.children = part.children.map(nodeOf);
    return node;
  };
  layout.layOut(screen.container.children.map(nodeOf));
  return { parts: [...nodes.keys()], frameOf: (part: Part) => layout.frameOf(nodes.get(part)!) };
}
