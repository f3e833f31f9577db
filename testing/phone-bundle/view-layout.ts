/*
 * Places drawn views in the window with Yoga and breaks their texts into lines at the widths Yoga
 * offers. `createLayout` keeps one box per tag from tree to tree: `layOut` brings the boxes in
 * line with the new nodes, lets Yoga calculate and stores the places, from which `frameOf` sums up
 * positions in the window. Props reach Yoga through `applyStyle`, and texts are measured by
 * `layOutNode`. The `window` object is shared with the caller, and after a change to it
 * `measureAnew` has to come before the next `layOut`.
 */
import type { Node as YogaNode } from "yoga-layout/load";
import { layOutText, type Span, type TextLayout } from "./text-layout";

type Props = Record<string, unknown>;

export type ShadowNode = { tag: number; view: string; props: Props; instance: object; children: ShadowNode[] };

/** In points, from the window's corner. */
export type Frame = { x: number; y: number; width: number; height: number };

/** What the phone is like: the window, how large its user has set texts, and the height of an open keyboard. */
export type Window = { width: number; height: number; fontScale: number; keyboard?: number };

export const INSETS = { top: 24, bottom: 24, left: 0, right: 0 };

export type Yoga = Awaited<ReturnType<typeof import("yoga-layout/load")["loadYoga"]>>;

export const isField = ({ view }: ShadowNode) => /TextInput/.test(view);

/** A window of its own over all screens. */
export const isSheet = ({ view }: ShadowNode) => /ModalHostView$/.test(view);

/** A drawn view with its place in the layout engine, which lays out anew only what has changed. */
type Box = { node: ShadowNode; own: YogaNode; parent: Box | null; children: Box[]; place: Frame };

const NOWHERE: Frame = { x: 0, y: 0, width: 0, height: 0 };

/** Lays views out with the phones' own engine. */
export function createLayout(yoga: Yoga, window: Window) {
  const config = yoga.Config.create();
  config.setErrata(yoga.ERRATA_ALL);
  // Places fall on half points, so measured texts are rounded up to halves too.
  config.setPointScaleFactor(2);
  const boxes = new Map<number, Box>();
  const model = yoga.Node.create(config);

  const isText = (node: ShadowNode) => node.view === "RCTText" || isField(node);

  function create(node: ShadowNode): Box {
    const box: Box = { node, own: yoga.Node.create(config), parent: null, children: [], place: NOWHERE };
    boxes.set(node.tag, box);
    if (isText(node)) {
      // Reads `box.node`, not `node`, as the box outlives the node it was made for. Sizes are
      // rounded up, 10.3 to 10.5, so that the text still fits the room it gets.
      box.own.setMeasureFunc((width, mode) => {
        const text = layOutNode(box.node, mode === yoga.MEASURE_MODE_UNDEFINED ? Number.POSITIVE_INFINITY : width, window);
        return { width: mode === yoga.MEASURE_MODE_EXACTLY ? width : Math.ceil(2 * text.width) / 2, height: Math.ceil(2 * text.height) / 2 };
      });
    }
    return box;
  }

  // Builds the style on an emptied model, so that a prop which is gone leaves nothing behind.
  // Copying makes Yoga lay out anew only if the style differs.
  function applyStyleOf(box: Box): void {
    model.reset();
    applyStyle(yoga, model, box.node.props);
    // The phone's own side gives these their sizes.
    if (isSheet(box.node)) {
      model.setWidth(window.width);
      model.setHeight(window.height);
    }
    if (box.node.view === "RNCSafeAreaView") {
      for (const [edge, mode] of Object.entries(box.node.props.edges ?? {})) {
        if (mode !== "off") model.setPadding(EDGES[edge as keyof typeof INSETS], INSETS[edge as keyof typeof INSETS]);
      }
    }
    box.own.copyStyle(model);
  }

  // The same object means the same subtree, which is skipped whole. A clone keeps its tag and so
  // finds its old box; if only its children changed, it also shares its props object, and the
  // style stays.
  function update(node: ShadowNode): Box {
    const known = boxes.get(node.tag);
    if (known?.node === node) return known;
    const box = known ?? create(node);
    const hasNewStyle = !known || known.node.props !== node.props;
    box.node = node;
    if (hasNewStyle) applyStyleOf(box);
    // A text is a leaf to Yoga, so a change in its children counts only when it is marked by hand.
    if (isText(node)) box.own.markDirty();
    // What is drawn within a picture has no layout.
    else if (!node.view.startsWith("RNSVG")) arrange(box, node.children.map(update));
    return box;
  }

  // The same boxes in the same order are left alone, which keeps Yoga's cached layout. Otherwise
  // all are taken out first, since Yoga refuses a child that still has a parent, and those that do
  // not come back are freed.
  function arrange(box: Box, children: Box[]): void {
    if (children.length === box.children.length && children.every((child, place) => child === box.children[place])) return;
    for (const child of box.children) box.own.removeChild(child.own);
    for (const child of box.children) if (!children.includes(child)) forget(child);
    for (const [place, child] of children.entries()) {
      box.own.insertChild(child.own, place);
      child.parent = box;
    }
    box.children = children;
  }

  // The garbage collector does not reach Yoga's nodes, so they are freed by hand, children before
  // their parent.
  function forget(box: Box): void {
    for (const child of box.children) {
      box.own.removeChild(child.own);
      forget(child);
    }
    boxes.delete(box.node.tag);
    box.own.free();
  }

  // Places are relative to the parent. Where Yoga calculated nothing new, the subtree keeps the
  // places it has.
  function readPlaces(box: Box): void {
    if (!box.own.hasNewLayout()) return;
    box.own.markLayoutSeen();
    const { left, top, width, height } = box.own.getComputedLayout();
    box.place = { x: left, y: top, width, height };
    box.children.forEach(readPlaces);
  }

  const root: Box = {
    node: { tag: 0, view: "", props: {}, instance: {}, children: [] },
    own: yoga.Node.create(config),
    parent: null,
    children: [],
    place: NOWHERE,
  };

  return {
    layOut(nodes: readonly ShadowNode[]): void {
      arrange(root, nodes.map(update));
      root.own.setWidth(window.width);
      root.own.setHeight(window.height);
      root.own.calculateLayout(window.width, window.height, yoga.DIRECTION_LTR);
      readPlaces(root);
    },
    /** After a change of the window. */
    measureAnew(): void {
      // Yoga cannot see that the text scale changed, and sheets carry the window's size in their
      // own style. Other views follow from the root's size at the next `layOut`.
      for (const box of boxes.values()) {
        if (isText(box.node)) box.own.markDirty();
        else if (isSheet(box.node)) applyStyleOf(box);
      }
    },
    /** In the window. */
    frameOf({ tag }: ShadowNode): Frame {
      const box = boxes.get(tag);
      // Parts of a text or a picture have no box of their own.
      if (!box) return NOWHERE;
      let [x, y] = [0, 0];
      // A sheet begins at the window's corner, wherever it was drawn.
      for (let at: Box | null = box; at && !isSheet(at.node); at = at.parent) {
        x += at.place.x;
        y += at.place.y;
      }
      return { ...box.place, x, y };
    },
  };
}

/** By the engine's numbers, as the names of styles end. */
const EDGES = { left: 0, top: 1, right: 2, bottom: 3, Start: 4, End: 5, Horizontal: 6, Vertical: 7, "": 8 } as const;

const PLAIN = ["Width", "Height", "MinWidth", "MinHeight", "MaxWidth", "MaxHeight", "Flex", "FlexGrow", "FlexShrink", "FlexBasis", "AspectRatio"] as const;

/** The engine's constants for these begin so. */
const NAMED = {
  FlexDirection: "FLEX_DIRECTION",
  FlexWrap: "WRAP",
  AlignItems: "ALIGN",
  AlignSelf: "ALIGN",
  AlignContent: "ALIGN",
  JustifyContent: "JUSTIFY",
  Overflow: "OVERFLOW",
  Display: "DISPLAY",
};

// biome-ignore lint/suspicious/noExplicitAny: each style has a setter of its own name
type Setters = Record<string, (...values: any[]) => void>;

/**
 * Sets only what is given and clears nothing, so the node must come in reset.
 */
function applyStyle(yoga: Yoga, node: YogaNode, props: Props): void {
  const setters = node as unknown as Setters;
  const given = (name: string) => props[name[0]!.toLowerCase() + name.slice(1)];
  for (const name of PLAIN) {
    const value = given(name);
    // The engine knows no smallest or largest size by the content.
    if (value !== undefined && value !== null && !(value === "auto" && /^M/.test(name))) setters[`set${name}`]!(value);
  }
  for (const [name, group] of Object.entries(NAMED)) {
    const value = given(name) as string | undefined;
    // For example, `justifyContent` of "space-between" becomes `JUSTIFY_SPACE_BETWEEN`.
    if (value) setters[`set${name}`]!((yoga as unknown as Record<string, number>)[`${group}_${value.replaceAll("-", "_").toUpperCase()}`]);
  }
  if (props.position === "absolute") node.setPositionType(yoga.POSITION_TYPE_ABSOLUTE);
  for (const [edge, number] of Object.entries(EDGES)) {
    // "left" leads to `marginLeft`, `paddingLeft`, `borderLeftWidth` and `left` itself; the empty
    // edge leads to `margin`, `padding` and `borderWidth`, which Yoga uses where no narrower edge
    // is set.
    const name = edge && edge[0]!.toUpperCase() + edge.slice(1);
    for (const [side, setter] of [
      [props[`margin${name}`], "setMargin"],
      [props[`padding${name}`], "setPadding"],
      [props[`border${name}Width`], "setBorder"],
      [props[edge], "setPosition"],
    ] as const)
      if (side !== undefined && side !== null) setters[setter]!(number, side);
  }
  for (const [name, gutter] of [
    ["gap", yoga.GUTTER_ALL],
    ["columnGap", yoga.GUTTER_COLUMN],
    ["rowGap", yoga.GUTTER_ROW],
  ] as const)
    if (props[name] !== undefined && props[name] !== null) node.setGap(gutter, props[name] as number);
}

/** The text of a paragraph or a field in a given width. */
export function layOutNode(node: ShadowNode, width: number, window: Window): TextLayout {
  const layout = layOutText(spansOf(node, window), width);
  // A limit of 0 counts as none. Of 5 lines that are 100 high together, a limit of 2 leaves a
  // height of 40, while `lines` and `words` still tell of the whole text.
  const most = (node.props.numberOfLines as number | undefined) || Number.POSITIVE_INFINITY;
  return layout.lines > most ? { ...layout, height: (layout.height / layout.lines) * most } : layout;
}

/**
 * Descends to raw texts and fields and hands down only the font props, so a nested text keeps its
 * parent's font unless it sets its own.
 */
function spansOf(node: ShadowNode, window: Window, inherited: Props = {}): Span[] {
  const props = { ...inherited, ...definedOf(node.props) };
  const isInput = isField(node);
  if (node.view === "RCTRawText" || isInput) {
    const { fontFamily = "", fontSize = 14, lineHeight, allowFontScaling = true, maxFontSizeMultiplier } = props as Record<string, never>;
    // With texts at 2 and a multiplier of 1.5, size 14 becomes 21 and a line height of 20 becomes
    // 30.
    const scale = allowFontScaling ? Math.min(window.fontScale, maxFontSizeMultiplier || Number.POSITIVE_INFINITY) : 1;
    const text = String(props.text || (isInput && props.placeholder) || "");
    return [{ text, font: fontFamily, size: fontSize * scale, lineHeight: lineHeight && lineHeight * scale }];
  }
  const { fontFamily, fontSize, lineHeight, allowFontScaling, maxFontSizeMultiplier } = props;
  return node.children.flatMap((child) => spansOf(child, window, { fontFamily, fontSize, lineHeight, allowFontScaling, maxFontSizeMultiplier }));
}

/**
 * Keeps a null from hiding an inherited value, and from slipping past the defaults in `spansOf`,
 * which replace only undefined.
 */
function definedOf(props: Props): Props {
  return Object.fromEntries(Object.entries(props).filter(([, value]) => value !== undefined && value !== null));
}
