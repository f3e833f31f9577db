import type { TextLayout } from "./text-layout";
import { type Frame, layOutNode, type ShadowNode, type Window } from "./view-layout";

type LostWord = { text: string; problem: string };

type Clip = { left: number; top: number; right: number; bottom: number };

/** The side margins of a screen and of a card in it. A word that is wider than what they leave has to break. */
const MARGINS = 64;

const SCROLLS = /ScrollView$/;
const EDGE = 1;

/** The words that somebody cannot read: broken within a line, shortened, beyond the edge of what holds them, or out of any scrolling's reach. */
export function findLostWords(roots: readonly ShadowNode[], frameOf: (node: ShadowNode) => Frame, window: Window): LostWord[] {
  const lost: LostWord[] = [];
  const visit = (node: ShadowNode, clip: Clip) => {
    const frame = frameOf(node);
    const { display, opacity, overflow, activityState } = node.props as Record<string, unknown>;
    if (display === "none" || opacity === 0 || activityState === 0) return;
    if (node.view === "RCTText" || /TextInput/.test(node.view)) {
      const { words, ...layout } = layOutNode(node, frame.width, window);
      const problem = words.length > 0 && problemOf(node, frame, clip, window, { words, ...layout });
      if (problem) lost.push({ text: words.map(({ text }) => text).join(" "), problem });
      return;
    }
    const inner = clipOf(node, frame, clip, overflow);
    for (const child of node.children) visit(child, inner);
  };
  for (const root of roots) visit(root, { left: 0, top: 0, right: window.width, bottom: window.height });
  return lost;
}

/** What scrolls brings all of its content into view, in its own direction. */
function clipOf({ view, children }: ShadowNode, frame: Frame, clip: Clip, overflow: unknown): Clip {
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
  return overflow === "hidden" ? inner : clip;
}

function problemOf(node: ShadowNode, frame: Frame, clip: Clip, window: Window, { words, lines }: TextLayout): string | null {
  const isField = node.view !== "RCTText";
  // What a field holds scrolls in it, and its placeholder may end early: the first word tells enough.
  const broken = (isField ? words.slice(0, 1) : words).find(({ width }) => width > frame.width + EDGE && width <= window.width - MARGINS);
  if (broken) return `breaks "${broken.text}", which has ${Math.round(frame.width)} points and needs ${Math.round(broken.width)}`;
  const most = Number(node.props.numberOfLines) || Number.POSITIVE_INFINITY;
  if (!isField && lines > most && window.fontScale > 1) return `is shortened to ${most} of ${lines} lines`;
  if (frame.x < clip.left - EDGE || frame.x + frame.width > clip.right + EDGE) return "is cut at the side";
  if (frame.y < clip.top - EDGE || frame.y + frame.height > clip.bottom + EDGE) return "is out of reach";
  return null;
}
