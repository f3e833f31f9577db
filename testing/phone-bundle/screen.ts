import { findLostWords, shownIn } from "./lost-words";
import { createLayout, type Frame, INSETS, isField, isSheet, type ShadowNode, type Window, type Yoga } from "./view-layout";

/** What the application has drawn, and the eyes and fingers of whoever uses it. */

type Props = ShadowNode["props"];

type EventHandler = (instance: object, type: string, event: object) => void;

let drawings = 0;

export const countDrawings = () => drawings;

const roots = new Map<number, ShadowNode[]>();
let handleEvent: EventHandler = () => undefined;

/** How the phone is held, and how large its user has set texts. */
export const window: Window = { width: 360, height: 740, fontScale: 1 };

let layout: ReturnType<typeof createLayout>;
let isLaidOut = true;

/** Needed before anything is drawn. */
export function takeLayoutEngine(yoga: Yoga): void {
  layout = createLayout(yoga, window);
}

/** Phones lay out what was drawn last before anything asks for a place. */
function frameOf(node: ShadowNode): Frame {
  if (!isLaidOut) layout.layOut([...roots.values()].flat());
  isLaidOut = true;
  return layout.frameOf(node);
}

type TellFrame = (...frame: number[]) => void;

/** How React Native asks for the place of a view. */
export const measuring = {
  isConnected: ({ tag }: ShadowNode) => everything().some((node) => node.tag === tag),
  measure(node: ShadowNode, tell: TellFrame) {
    const { x, y, width, height } = frameOf(node);
    tell(0, 0, width, height, x, y);
  },
  measureInWindow(node: ShadowNode, tell: TellFrame) {
    const { x, y, width, height } = frameOf(node);
    tell(x, y, width, height);
  },
  measureLayout(node: ShadowNode, from: ShadowNode, _fail: () => void, tell: TellFrame) {
    const [{ x, y, width, height }, origin] = [frameOf(node), frameOf(from)];
    tell(x - origin.x, y - origin.y, width, height);
  },
  getBoundingClientRect(node: ShadowNode) {
    const { x, y, width, height } = frameOf(node);
    return [x, y, width, height];
  },
};

/** The phones' drawing engine, which React hands each new tree to. */
export const fabricUIManager = {
  ...measuring,
  createNode: (tag: number, view: string, _root: number, props: Props | null, instance: object): ShadowNode => ({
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
    isLaidOut = false;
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

const told = new Map<number, string>();

/** Tells views their new places, and sheets that they came or went, as the phones do after they have drawn. */
function tellSizes(): void {
  for (const node of everything()) {
    const isProvider = node.view === "RNCSafeAreaProvider";
    if (!isProvider && !isSheet(node) && !node.props.onLayout) continue;
    const frame = frameOf(node);
    const news = JSON.stringify([frame, node.props.visible]);
    if (told.get(node.tag) === news) continue;
    told.set(node.tag, news);
    if (isProvider) send(node, "topInsetsChange", { insets: INSETS, frame });
    if (node.props.onLayout) send(node, "topLayout", { layout: frame });
    if (isSheet(node)) send(node, isOpenSheet(node) ? "topShow" : "topDismiss", {});
  }
}

/** Turns the phone, or enlarges its texts. */
export function changeWindow(change: Partial<Window>): void {
  Object.assign(window, change);
  layout.measureAnew();
  isLaidOut = false;
  tellSizes();
}

export const lostWords = () => findLostWords(topLayer(), frameOf, window);

const isOpenSheet = (node: ShadowNode) => isSheet(node) && node.props.visible !== false;

const inSight = (nodes = [...roots.values()].flat()) => everything(nodes, [], shownIn);

/** The sheet that was opened last. */
const findSheet = () => inSight().findLast(isOpenSheet);

/** What takes the touches. */
function topLayer(): ShadowNode[] {
  const sheet = findSheet();
  return sheet ? [sheet] : [...roots.values()].flat();
}

function send({ instance }: ShadowNode, type: string, event: object): void {
  handleEvent(instance, type, event);
}

function everything(nodes = [...roots.values()].flat(), found: ShadowNode[] = [], partsOf = ({ children }: ShadowNode) => children): ShadowNode[] {
  for (const node of nodes) {
    found.push(node);
    everything(partsOf(node), found, partsOf);
  }
  return found;
}

/** All texts of the screen, those of one paragraph together. */
export function readScreen(): string {
  return inSight(topLayer())
    .filter(({ view }) => view === "RCTText")
    .map(textOf)
    .join("\n");
}

function textOf(node: ShadowNode): string {
  return everything([node])
    .map(({ view, props }) => (view === "RCTRawText" ? props.text : ""))
    .join("");
}

type News = { tag: number; text: string; isInSight: boolean; isRegion: boolean };

/** The texts that are marked to be read out when they come or change. */
export function readNews(): News[] {
  const seen = new Set(inSight(topLayer()));
  const isLive = (value: unknown) => value === "polite" || value === "assertive";
  return everything()
    .filter(({ props }) => props.role === "alert" || isLive(props["aria-live"]) || isLive(props.accessibilityLiveRegion))
    .map((node) => ({ tag: node.tag, text: textOf(node), isInSight: seen.has(node), isRegion: isLive(node.props.accessibilityLiveRegion) }))
    .filter(({ text }) => text !== "");
}

const nameOf = (node: ShadowNode) => String(node.props.accessibilityLabel ?? textOf(node));

function findControls(): ShadowNode[] {
  // On iPhones every text is accessible too.
  const isControl = ({ view, props }: ShadowNode) => props.accessible && (view !== "RCTText" || props.isPressable);
  return inSight(topLayer()).filter(isControl);
}

const isUsable = ({ props }: ShadowNode) => !(props.accessibilityState as { disabled?: boolean } | undefined)?.disabled;

/** The control with this name, the topmost when there are several; null while there is none, or none that can be used. */
function findControl(name: string | RegExp): ShadowNode | null {
  const found = findControls().findLast((node) => (typeof name === "string" ? nameOf(node) === name : name.test(nameOf(node))));
  return found && isUsable(found) ? found : null;
}

/** The names of all that can be pressed. */
export const readButtons = () =>
  findControls()
    .filter((node) => isUsable(node) && node.props.onClick && !isField(node))
    .map(nameOf);

/** Which screen or sheet takes the touches, and whether it is a sheet to type in. */
export function readPlace(): { tag: number; isTyping: boolean } {
  const sheet = findSheet();
  const { tag } = sheet ?? inSight().findLast(({ view }) => view === "RNSScreen")!;
  return { tag, isTyping: sheet !== undefined && inSight([sheet]).some(isField) };
}

/** By the phone's own gesture or button. */
export function goBack(): boolean {
  const sheet = findSheet();
  const stack = inSight().findLast(({ view, children }) => view === "RNSScreenStack" && children.length > 1);
  if (sheet) send(sheet, "topRequestClose", {});
  else if (stack) send(stack.children.at(-1)!, "topDismissed", { dismissCount: 1 });
  return Boolean(sheet ?? stack);
}

/** The application takes no tap for a moment after a dialog of the system: nobody knows whether it was meant for that. */
const DIALOG_MS = 400;
let dialogClosedAt = 0;

export function closeDialog(answer: () => void): void {
  answer();
  dialogClosedAt = Date.now();
}

let lastTap = 0;

/** Whether there was something to press. Nobody taps twice within a second. */
export async function press(name: string | RegExp): Promise<boolean> {
  const control = findControl(name);
  if (!control) return false;
  await new Promise((resolve) => setTimeout(resolve, Math.max(0, dialogClosedAt + DIALOG_MS - Date.now())));
  const { x, y, width, height } = frameOf(control);
  lastTap += 1000;
  const touch = {
    identifier: 1,
    target: control.tag,
    pageX: x + width / 2,
    pageY: y + height / 2,
    locationX: width / 2,
    locationY: height / 2,
    timestamp: lastTap,
  };
  send(control, "topTouchStart", { ...touch, touches: [touch], changedTouches: [touch] });
  await new Promise((resolve) => setTimeout(resolve, 20));
  send(control, "topTouchEnd", { ...touch, touches: [], changedTouches: [{ ...touch, timestamp: lastTap + 20 }] });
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
