import { useEffect, useRef, useState } from "react";
import { noteShown } from "@/api/saves";
import type { Scope } from "@/data/local/scopes/scope-store";
import { OfflineGateError } from "@/data/outbox/offline-save-rights";
import { keptCopy, OFFLINE_SAVED_COPY } from "@/data/outbox/outbox";
import { useKeptState } from "@/data/outbox/use-outbox";
import { useSave } from "@/data/saves/use-save";
import { announce } from "@/platform/page/announce";
import { useIsShown } from "@/platform/page/in-front";
import type { VisitAttemptStore } from "./check-out-attempt-store";
import { checkOutFailureCopy, classifyCheckOutFailure, isAmbiguousCheckOutFailure, newCheckOutRequestKey } from "./check-out-failure";

export type CheckOutRequest = { visitId: string; requestKey: string };

export type CheckOutProps<Visit> = {
  scope: Scope;
  visitId: string;
  memberName: string;
  /** The list says by now that the visit has ended, by this check-out or another one. */
  isOver?: boolean;
  /** Must stay the same object while the visit does: another one is read anew. */
  attemptStore: VisitAttemptStore;
  /** Asks the server. */
  onCheckOut: (request: CheckOutRequest) => Promise<Visit>;
  /** From here on the control must stay, whatever the list says of the visit: what comes of the press is told by it. */
  onPress?: () => void;
  onCheckedOut?: (visit: Visit) => void;
  successMessage?: string;
  /** Keeps a check-out that got no answer on this phone, under the same key. */
  onOfflineSave?: (request: CheckOutRequest) => Promise<void>;
};

/**
 * - reading: whether an earlier check-out of this visit is still open
 * - unresolved: one is; the next press sends it again, under its own key
 * - failed: nothing was checked out
 * - done: checked out, or kept on this phone, which has been read out; nothing more can be done here, unless it is refused later
 */
type CheckOutStatus = { status: "reading" | "unresolved" | "failed" | "done"; message: string; keptAs?: string };

export type CheckOut = { status: CheckOutStatus | null; busy: boolean; press: () => void };

const SAVED_ATTEMPT_COPY = "A saved check-out was not confirmed. Retry the same check-out so it cannot be sent twice.";
const UNREADABLE_ATTEMPT_COPY = "A saved check-out could not be read safely on this device. Reopen the member before checking out.";
const ATTEMPT_NOT_SAVED_COPY = "This device could not save the check-out safely, so nothing was sent. Try again.";
const NOT_QUEUED_COPY = "This phone could not save the check-out. Retry the same check-out so it cannot be sent twice.";

/** Checks one visit out once: the key is stored before anything is sent, and forgotten only when the outcome is known. */
export function useCheckOut<Visit>(props: CheckOutProps<Visit>): CheckOut {
  const {
    scope,
    visitId,
    memberName,
    isOver,
    attemptStore,
    onCheckOut,
    onPress,
    onCheckedOut,
    successMessage = "This visit is checked out.",
    onOfflineSave,
  } = props;
  const [status, setStatus] = useState<CheckOutStatus | null>({ status: "reading", message: "" });
  const { busy, save } = useSave({ title: "Check out", about: memberName });
  const kept = useKeptState(scope, status?.keptAs ?? null);
  const heldKey = useRef<string | null>(null);
  const isShown = useIsShown();

  useEffect(() => {
    let isNewest = true;
    const show = (key: string | null, next: CheckOutStatus | null) => {
      if (!isNewest) return;
      heldKey.current = key;
      setStatus(next);
    };
    setStatus({ status: "reading", message: "" });
    attemptStore.read().then(
      (attempt) => (attempt ? show(attempt.requestKey, { status: "unresolved", message: SAVED_ATTEMPT_COPY }) : show(null, null)),
      () => show(null, { status: "failed", message: UNREADABLE_ATTEMPT_COPY }),
    );
    return () => {
      isNewest = false;
    };
  }, [attemptStore]);

  /** The server's answer, or the outbox, has settled the attempt. */
  const settle = async (next: CheckOutStatus) => {
    await attemptStore.clear().catch(() => undefined);
    if (!isShown.current) return;
    heldKey.current = null;
    setStatus(next);
  };

  const fail = (status: "unresolved" | "failed", message: string): string => {
    setStatus({ status, message });
    return message;
  };

  const keepOffline = async (keep: NonNullable<typeof onOfflineSave>, request: CheckOutRequest) => {
    try {
      await keep(request);
    } catch (error) {
      return { message: fail("unresolved", (error instanceof OfflineGateError && error.message) || NOT_QUEUED_COPY), mayBeSaved: true };
    }
    announce(`${memberName}: ${OFFLINE_SAVED_COPY}`);
    await settle({ status: "done", message: OFFLINE_SAVED_COPY, keptAs: request.requestKey });
    return null;
  };

  const checkOut = async () => {
    const requestKey = heldKey.current ?? newCheckOutRequestKey();
    heldKey.current = requestKey;
    setStatus(null);
    try {
      await attemptStore.write({ requestKey });
    } catch {
      return fail("failed", ATTEMPT_NOT_SAVED_COPY);
    }
    let visit: Visit;
    try {
      visit = await onCheckOut({ visitId, requestKey });
    } catch (error) {
      const kind = classifyCheckOutFailure(error);
      const message = checkOutFailureCopy[kind];
      // The next control for this visit finds the attempt and settles it.
      if (!isShown.current) return { message, kind };
      if (isAmbiguousCheckOutFailure(kind)) return onOfflineSave ? keepOffline(onOfflineSave, { visitId, requestKey }) : fail("unresolved", message);
      await settle({ status: "failed", message });
      return { message, kind };
    }
    if (isShown.current) noteShown();
    await settle({ status: "done", message: successMessage });
    if (!isShown.current) return null;
    announce(`${memberName}: Visit checked out.`);
    onCheckedOut?.(visit);
    return null;
  };

  const press = () => {
    onPress?.();
    save(checkOut);
  };
  const done: CheckOutStatus = { status: "done", message: successMessage };
  const hasLeftPhone = status?.keptAs !== undefined && kept !== "waiting";
  const newest = hasLeftPhone ? (kept === "sent" ? done : ({ status: "failed", message: keptCopy(kept) } as const)) : status;
  // Only a refusal has more to say than the list.
  return { status: isOver && newest?.status !== "failed" ? done : newest, busy, press };
}
