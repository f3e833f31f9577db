import { type ReactNode, type SyntheticEvent, useEffect, useLayoutEffect, useRef, useState } from "react";
import { createPortal } from "react-dom";
import { DOUBLE_TAP_MS } from "./double-tap";
import { addPageStyle } from "./page-style";

type ModalProps = {
  visible: boolean;
  transparent: true;
  animationType: "slide" | "fade" | "none";
  onRequestClose: () => void;
  /** Browsers never call it: see `modal-dismissal.ts`. */
  onDismiss?: (() => void) | undefined;
  "aria-label": string;
  children: ReactNode;
};

const STYLE = `
.tovrek-layer { position: fixed; inset: 0; z-index: 9999; display: flex; flex-direction: column; width: 100%; height: 100%; max-width: none; max-height: none;
  margin: 0; padding: 0; border: 0; outline: none; overflow: hidden; background: transparent; }
.tovrek-layer::backdrop { background: transparent; }
.tovrek-layer.slide { animation: tovrek-slide-in 250ms cubic-bezier(0.215, 0.61, 0.355, 1); }
.tovrek-layer.fade { animation: tovrek-fade-in 250ms; }
.tovrek-layer.slide.leaving { animation: tovrek-slide-out 250ms cubic-bezier(0.47, 0, 0.745, 0.715) forwards; }
.tovrek-layer.fade.leaving { animation: tovrek-fade-out 250ms forwards; }
.tovrek-layer.leaving { pointer-events: none; }
.tovrek-layer:not(.leaving)::after { content: ""; position: absolute; inset: 0; z-index: 1; animation: tovrek-cover ${DOUBLE_TAP_MS}ms forwards; }
.tovrek-left { position: fixed; inset: 0; z-index: 9999; }
@keyframes tovrek-cover { to { visibility: hidden; } }
@keyframes tovrek-slide-in { from { transform: translateY(100%); } }
@keyframes tovrek-fade-in { from { opacity: 0; } }
@keyframes tovrek-slide-out { to { transform: translateY(100%); } }
@keyframes tovrek-fade-out { to { opacity: 0; } }
`;

/**
 * The browser's own dialog: it keeps the focus and gives it back, and only the uppermost one hears the Escape key. The second
 * half of a double tap presses nothing in the layer that came, which is covered at first, nor below the one that went.
 */
export function Modal({ visible, animationType, onRequestClose, children, "aria-label": label }: ModalProps) {
  const layer = useRef<HTMLDialogElement>(null);
  const [wasVisible, setWasVisible] = useState(visible);
  const [isLeaving, setIsLeaving] = useState(false);
  if (visible !== wasVisible) {
    setWasVisible(visible);
    setIsLeaving(!visible);
  }
  useLayoutEffect(() => {
    if (visible) {
      addPageStyle("layer", STYLE);
      if (!layer.current?.open) layer.current?.showModal();
      return;
    }
    // Not while the page is rebuilt: it would take back the focus that the dialog gives to the screen below.
    layer.current?.close();
    if (animationType === "none") setIsLeaving(false);
  }, [visible, animationType]);
  useLayoutEffect(() => () => layer.current?.close(), []);
  useEffect(() => (visible ? coverPage : undefined), [visible]);

  if (!visible && !isLeaving) return null;
  const ofItself = (act: () => void) => (event: SyntheticEvent) => {
    // A file chooser in the sheet has a "cancel" too, and what moves in it an end.
    if (event.target === event.currentTarget) act();
  };
  return createPortal(
    <dialog
      ref={layer}
      aria-label={label}
      aria-modal={visible}
      className={`tovrek-layer ${animationType}${visible ? "" : " leaving"}`}
      onAnimationEnd={ofItself(() => setIsLeaving(false))}
      onCancel={(event) => {
        if (event.target !== event.currentTarget) return;
        event.preventDefault();
        onRequestClose();
      }}
      // A second Escape closes it whatever the page says: the screen alone decides.
      onClose={ofItself(() => {
        if (!visible || layer.current?.open) return;
        layer.current?.showModal();
        onRequestClose();
      })}
    >
      {children}
    </dialog>,
    document.body,
  );
}

/** To be called when a question has gone. */
export function noteDialogClosed(): void {
  addPageStyle("layer", STYLE);
  coverPage();
}

function coverPage(): void {
  const cover = document.createElement("div");
  cover.className = "tovrek-left";
  document.body.append(cover);
  setTimeout(() => cover.remove(), DOUBLE_TAP_MS);
}

/** Phones need it around everything. */
export const secondTapGuard = {};

let isScreenNew = false;
let lastTap: PointerEvent | null = null;
const FINGER = 44;

/** To be called as soon as another screen is drawn: the second half of the double tap that opened it presses nothing there. */
export function noteNewScreen(): void {
  isScreenNew = true;
  addEventListener("click", dropSecondTap, true);
}

function dropSecondTap(tap: PointerEvent): void {
  const isSecond = lastTap !== null && isDoubleTap(lastTap, tap);
  lastTap = tap;
  if (!isSecond) isScreenNew = false;
  if (!isScreenNew) return;
  tap.stopPropagation();
  tap.preventDefault();
}

/** Browsers count a mouse's clicks, but lose count of a finger's taps while they are busy. */
function isDoubleTap(first: PointerEvent, second: PointerEvent): boolean {
  if (second.pointerType !== "touch") return second.detail > 1;
  const isSamePlace = Math.hypot(second.clientX - first.clientX, second.clientY - first.clientY) < FINGER;
  return isSamePlace && second.timeStamp - first.timeStamp < DOUBLE_TAP_MS;
}
