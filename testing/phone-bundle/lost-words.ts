import type { TextLayout } from "./text-layout";
import { type Frame, isField, layOutNode, type ShadowNode, type Window } from "./view-layout";

type LostWord = { text: string; problem: string };

type Clip = { left: number; top: number; right: number; bottom: number };

/** The side margins of a screen and of a card in it. A word that is wider than what they leave has to break. */
const MARGINS = 64;

const SCROLLS = /ScrollView$/;
const EDGE = 1;

/** What can be seen of a view's parts: not another tab, nor a screen that lies below the next one. */
export function shownIn({ view, children }: ShadowNode): ShadowNode[] {
  const shown = children.filter(({ props }) => props.display !== "none" && props.opacity !== 0 && props.activityState !== 0);
  return view === "RNSScreenStack" ? shown.slice(-1) : shown;
}

/**
 * The words that somebody cannot read: broken within a line, shortened, beyond the edge of what holds them, or out of any
 * scrolling's reach. So is the sign for an icon that is missing.
 */
export function findLostWords(roots: readonly ShadowNode[], frameOf: (node: ShadowNode) => Frame, window: Window): LostWord[] {
  const lost: LostWord[] = [];
  const visit = (node: ShadowNode, clip: Clip) => {
    const frame = frameOf(node);
    if (node.view === "RCTText" || isField(node)) {
      const { words, ...layout } = layOutNode(node, frame.width, window);
      const problem = words.length > 0 && problemOf(node, frame, clip, window, { words, ...layout });
      if (problem) lost.push({ text: words.map(({ text }) => text).join(" "), problem });
      return;
    }
    const inner = clipOf(node, frame, clip);
    for (const child of shownIn(node)) visit(child, inner);
  };
  for (const root of roots) visit(root, { left: 0, top: 0, right: window.width, bottom: window.height - (window.keyboard ?? 0) });
  return lost;
}

type Drawn = { return: Drawn | null; memoizedProps: { name?: string } | null };

/** React alone knows which name was asked for. */
function iconOf({ instance }: ShadowNode): string | undefined {
  let drawn: Drawn | null = instance as Drawn;
  while (drawn && !drawn.memoizedProps?.name) drawn = drawn.return;
  return drawn?.memoizedProps?.name;
}

/** What scrolls brings all of its content into view, in its own direction. */
function clipOf({ view, children, props }: ShadowNode, frame: Frame, clip: Clip): Clip {
  const inner = {
    left: Math.max(clip.left, frame.x),
    top: Math.max(clip.top, frame.y),
    right: Math.min(clip.right, frame.x + frame.width),
    bottom: Math.min(clip.bottom, frame.y + frame.height),
  };
  if (SCROLLS.test(view)) {
    const isSideways = children.some(({ props }) => props.flexDirection === "row");
    const isSeen = inner.right - inner.left > EDGE && inner.bottom - inner.top > EDGE;
    if (!isSeen) return inner;
    return isSideways ? { ...inner, left: -Infinity, right: Infinity } : { ...inner, top: -Infinity, bottom: Infinity };
  }
  return props.overflow === "hidden" ? inner : clip;
}

function problemOf(node: ShadowNode, frame: Frame, clip: Clip, window: Window, { words, lines }: TextLayout): string | null {
  // What a field holds scrolls in it, and its placeholder may end early: the first word tells enough. Identifiers are no words.
  const read = (isField(node) ? words.slice(0, 1) : words).filter(({ text }) => !text.includes("_"));
  const broken = read.find(({ width }) => width > frame.width + EDGE && width <= window.width - MARGINS);
  if (broken) return `breaks "${broken.text}", which has ${Math.round(frame.width)} points and needs ${Math.round(broken.width)}`;
  // The icons' package draws it for a name that its list lacks.
  if (node.props.fontFamily === "ionicons" && words[0]!.text === "?") return `stands in place of the icon "${iconOf(node)}", which the build lacks`;
  const most = Number(node.props.numberOfLines) || Number.POSITIVE_INFINITY;
  if (!isField(node) && lines > most && window.fontScale > 1) return `is shortened to ${most} of ${lines} lines`;
  if (frame.x < clip.left - EDGE || frame.x + frame.width > clip.right + EDGE) return "is cut at the side";
  if (frame.y < clip.top - EDGE || frame.y + frame.height > clip.bottom + EDGE) return "is out of reach";
  return null;
}
