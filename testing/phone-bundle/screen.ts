/** What the application has drawn, and the eyes and fingers of whoever uses it. */

type Props = Record<string, unknown>;
type Instance = object;
type ShadowNode = { tag: number; view: string; props: Props; instance: Instance; children: ShadowNode[] };

type EventHandler = (instance: Instance, type: string, event: object) => void;

let drawings = 0;

export const countDrawings = () => drawings;

const roots = new Map<number, ShadowNode[]>();
let handleEvent: EventHandler = () => undefined;

const SCREEN = { width: 360, height: 740 };
const ROW_HEIGHT = 60;

type TellFrame = (...frame: number[]) => void;

/** How React Native asks for the place of a view. */
export const measuring = {
  measure: (node: ShadowNode, tell: TellFrame) => tell(...frameOf(node), 0, 0),
  measureInWindow: (node: ShadowNode, tell: TellFrame) => tell(...frameOf(node)),
  measureLayout: (node: ShadowNode, _from: ShadowNode, _fail: () => void, tell: TellFrame) => tell(...frameOf(node)),
  getBoundingClientRect: (node: ShadowNode) => frameOf(node),
};

/** The phones' drawing engine, which React hands each new tree to. */
export const fabricUIManager = {
  ...measuring,
  createNode: (tag: number, view: string, _root: number, props: Props | null, instance: Instance): ShadowNode => ({
    tag,
    view,
    props: props ?? {},
    instance,
    children: [],
  }),
  cloneNode: (node: ShadowNode): ShadowNode => ({ ...node, children: [...node.children] }),
  // React hands the new children on one by one.
  cloneNodeWithNewChildren: (node: ShadowNode): ShadowNode => ({ ...node, children: [] }),
  cloneNodeWithNewProps: (node: ShadowNode, props: Props): ShadowNode => ({ ...node, children: [...node.children], props: { ...node.props, ...props } }),
  cloneNodeWithNewChildrenAndProps: (node: ShadowNode, props: Props): ShadowNode => ({ ...node, children: [], props: { ...node.props, ...props } }),
  createChildSet: (): ShadowNode[] => [],
  appendChild(parent: ShadowNode, child: ShadowNode) {
    parent.children.push(child);
    return parent;
  },
  appendChildToSet: (set: ShadowNode[], child: ShadowNode) => void set.push(child),
  completeRoot(root: number, children: ShadowNode[]) {
    roots.set(root, children);
    drawings += 1;
    setTimeout(tellSizes, 0);
  },
  registerEventHandler(handler: EventHandler) {
    handleEvent = handler;
  },
  dispatchCommand: () => undefined,
  setNativeProps: () => undefined,
  setIsJSResponder: () => undefined,
  sendAccessibilityEvent: () => undefined,
  configureNextLayoutAnimation: (_config: object, end: () => void) => end(),
  unstable_DefaultEventPriority: 32,
  unstable_DiscreteEventPriority: 2,
  unstable_ContinuousEventPriority: 8,
  unstable_IdleEventPriority: 268_435_456,
  unstable_getCurrentEventPriority: () => 32,
};

/** What scrolls, and all around it, fills the screen; any other view is as high as a row. */
function frameOf(node: ShadowNode): [x: number, y: number, width: number, height: number] {
  const fills = everything([node]).some(({ view }) => /ScrollView|RNSScreen|SafeArea/.test(view));
  return [0, 0, SCREEN.width, fills ? SCREEN.height : ROW_HEIGHT];
}

const laidOut = new Set<number>();

/** Tells new views their size, as the phones do after they have drawn. */
function tellSizes(): void {
  for (const node of everything()) {
    if (laidOut.has(node.tag)) continue;
    laidOut.add(node.tag);
    const [x, y, width, height] = frameOf(node);
    if (node.view === "RNCSafeAreaProvider") send(node, "topInsetsChange", { insets: { top: 24, bottom: 24, left: 0, right: 0 }, frame: { x, y, ...SCREEN } });
    if (node.props.onLayout) send(node, "topLayout", { layout: { x, y, width, height } });
  }
}

function send({ instance }: ShadowNode, type: string, event: object): void {
  handleEvent(instance, type, event);
}

function everything(nodes: ShadowNode[] = [...roots.values()].flat()): ShadowNode[] {
  return nodes.flatMap((node) => [node, ...everything(node.children)]);
}

/** All texts of the screen, those of one paragraph together. */
export function readScreen(): string {
  return everything()
    .filter(({ view }) => view === "RCTText")
    .map(textOf)
    .join("\n");
}

function textOf(node: ShadowNode): string {
  return everything([node])
    .map(({ view, props }) => (view === "RCTRawText" ? props.text : ""))
    .join("");
}

/** The control with this name, the topmost when there are several; null while there is none, or none that can be used. */
function findControl(name: string | RegExp): ShadowNode | null {
  const isNamed = (node: ShadowNode) => {
    const own = String(node.props.accessibilityLabel ?? textOf(node));
    return typeof name === "string" ? own === name : name.test(own);
  };
  // On iPhones every text is accessible too.
  const isControl = ({ view, props }: ShadowNode) => props.accessible && (view !== "RCTText" || props.isPressable);
  const found = everything().findLast((node) => isControl(node) && isNamed(node));
  const state = found?.props.accessibilityState as { disabled?: boolean } | undefined;
  return found && !state?.disabled ? found : null;
}

/** Whether there was something to press. */
export async function press(name: string | RegExp): Promise<boolean> {
  const control = findControl(name);
  if (!control) return false;
  // At no place, as a screen reader presses: two taps so soon after each other would count as a double one.
  const touch = { identifier: 1, target: control.tag, pageX: 0, pageY: 0, locationX: 0, locationY: 0, timestamp: 1 };
  send(control, "topTouchStart", { ...touch, touches: [touch], changedTouches: [touch] });
  await new Promise((resolve) => setTimeout(resolve, 20));
  send(control, "topTouchEnd", { ...touch, touches: [], changedTouches: [{ ...touch, timestamp: 20 }] });
  return true;
}

let typed = 0;

export async function type(name: string | RegExp, text: string): Promise<boolean> {
  const input = findControl(name);
  if (!input) return false;
  typed += 1;
  send(input, "topFocus", { target: input.tag });
  send(input, "topChange", { target: input.tag, text, eventCount: typed });
  return true;
}
