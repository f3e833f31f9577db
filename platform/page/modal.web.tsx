import { type ReactNode, type SyntheticEvent, useLayoutEffect, useRef, useState } from "react";
import { createPortal } from "react-dom";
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
@keyframes tovrek-slide-in { from { transform: translateY(100%); } }
@keyframes tovrek-fade-in { from { opacity: 0; } }
@keyframes tovrek-slide-out { to { transform: translateY(100%); } }
@keyframes tovrek-fade-out { to { opacity: 0; } }
`;

/** The browser's own dialog: it keeps the focus and gives it back, and only the uppermost one hears the Escape key. */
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
