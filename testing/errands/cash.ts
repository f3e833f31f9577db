/*
 * Works the cash drawer through the hooks of the finance screens: opening it, moving and counting
 * cash, handing over and correcting. Errands on an open drawer start with openSession, which picks
 * a session and reads its details. The hook, the steps and the trace then go to sendMoney or, for
 * writes without a form frame, to sendOnce. The worker's mark is put into a free text field where
 * there is one, and the trace finds the record by it.
 */
import type { CashSession } from "@/features/finance/cash/cash-records";
import { useBetweenSessionChange } from "@/features/finance/cash/changes/use-between-session-change";
import { useHandover } from "@/features/finance/cash/handovers/use-handover";
import { useStartHandover } from "@/features/finance/cash/handovers/use-start-handover";
import { canCorrectMovement } from "@/features/finance/cash/movements/movement-rules";
import { useMovementCorrection } from "@/features/finance/cash/movements/use-movement-correction";
import { useRecordMovement } from "@/features/finance/cash/movements/use-record-movement";
import { useCounts } from "@/features/finance/cash/use-counts";
import { useOpenSession } from "@/features/finance/cash/use-open-session";
import { type Errand, NothingToDo, pickOne, type Worker } from "./errand";
import { minorOf, sendMoney } from "./money-form";
import { sendOnce } from "./single-write";

export const openDrawer: Errand = async (worker) => {
  const { context, mark, amount, read } = worker;
  const { id: branchId } = pickOne(worker, await read((api) => api.branches.list()));
  await sendMoney(worker, {
    use: (host) => useOpenSession({ context, currency: "INR", host }),
    frame: ({ opening }) => opening,
    // The form needs a branch from this list, so filling waits until it has loaded.
    isReady: ({ branches }) => branches.status !== "loading",
    fill: [({ change }) => change({ branchId, opening: "counted", amount, preset: "", source: mark })],
    press: ({ open }) => open(),
    trace: { kind: "cashSessions", where: { branchId, opening: { source: mark } } },
  });
};

export const moveCash: Errand = async (worker) => {
  const { context, random, mark, amount } = worker;
  const { session, movements } = await openSession(worker);
  // The fill steps build on each other. The kind comes first, because the originals on offer
  // depend on it; then one of them is picked, or the field is left empty. If the kind is a return
  // and there are no originals, the last step falls back to a manual inflow, which needs none.
  await sendMoney(worker, {
    use: (host) => useRecordMovement({ context, session, movements, host }),
    frame: ({ movement }) => movement,
    fill: [
      ({ kinds, change }) => change({ kind: random.pick(kinds), amount, description: mark, payee: "Water supplier" }),
      ({ originals, change }) => change({ originalId: originals.length > 0 ? random.pick(originals).id : "" }),
      // Nothing was taken out yet that could be given back.
      ({ entries, originals, change }) => entries.kind.endsWith("_return") && originals.length === 0 && change({ kind: "manual_inflow" }),
    ],
    press: ({ record }) => record(),
    trace: { kind: "cashMovements", where: { sessionId: session.id, description: mark } },
  });
};

export const changeClosedDrawer: Errand = async (worker) => {
  const { context, mark, amount, read } = worker;
  // All sessions are read instead of one open session, since this change belongs to a drawer that
  // is closed; the hook sorts out which are.
  const { sessions } = await read((api) => api.cashSessions.list());
  await sendMoney(worker, {
    use: (host) => useBetweenSessionChange({ context, sessions, host }),
    frame: ({ recording }) => recording,
    fill: [({ closed }) => pickOne(worker, closed), ({ change }) => change({ amountText: amount, sourceOrDestination: "Safe", purpose: mark })],
    press: ({ record }) => record(),
    trace: { kind: "cashChanges", where: { purpose: mark } },
  });
};

export const startCount: Errand = async (worker) => {
  const { context, random } = worker;
  const { session } = await openSession(worker);
  // Drawn before the sending, so that the button and the trace use the same purpose.
  const purpose = random.pick(["baseline", "closing", "handover"] as const);
  await sendMoney(worker, {
    use: (host) => useCounts({ context, session, host }),
    frame: ({ starting }) => starting,
    press: ({ start }) => start(purpose),
    trace: { kind: "cashCounts", where: { sessionId: session.id, purpose } },
  });
};

export const completeCount: Errand = (worker) => endCount(worker, false);
export const abandonCount: Errand = (worker) => endCount(worker, true);

/**
 * The flag decides the button, the busy sign and the trace together; if they disagreed, the errand
 * would wait for or look for the wrong write.
 */
async function endCount(worker: Worker, isAbandoned: boolean): Promise<void> {
  const { context, mark, amount } = worker;
  const { session } = await openSession(worker);
  const { activeCount: active } = session;
  // Without a running count there is nothing to complete or abandon.
  if (!active) throw new NothingToDo();
  await sendOnce(worker, {
    use: (host) => useCounts({ context, session, host }),
    // Both fields are filled either way, but the trace looks for only one of them: the reason of
    // an abandoned count, or the counted amount in minor units.
    fill: ({ change }) => change({ amount, reason: mark }),
    press: ({ complete, abandon }) => (isAbandoned ? abandon() : complete()),
    writing: ({ completing, abandoning }) => (isAbandoned ? abandoning : completing),
    trace: { kind: "cashCounts", where: { id: active.id, ...(isAbandoned ? { abandonReason: mark } : { countedAmountMinor: minorOf(amount) }) } },
  });
}

/**
 * A start is traced as two records, the handover and a count with the purpose "handover" in the
 * same session.
 */
export const startHandover: Errand = async (worker) => {
  const { context, random } = worker;
  const { session, handovers } = await openSession(worker);
  // In about half the runs the outgoing side is emptied; otherwise the choice of the form stays as
  // it is.
  const isAbsent = random.chance(0.5);
  await sendMoney(worker, {
    use: (host) => useStartHandover({ context, session, handovers, host }),
    frame: ({ starting }) => starting,
    // The options for the incoming side come from the staff list, so picking one has to wait for
    // it.
    isReady: ({ staffIsLoading }) => !staffIsLoading,
    fill: [({ choose }) => isAbsent && choose({ outgoing: "" }), ({ incoming, choose }) => choose({ incoming: pickOne(worker, incoming.options).value })],
    press: ({ start }) => start(),
    trace: { kind: "cashHandovers", where: { sessionId: session.id }, with: { kind: "cashCounts", where: { sessionId: session.id, purpose: "handover" } } },
  });
};

/** One after the other, both sides acknowledge the same amount, and somebody settles the handover. */
export const settleHandover: Errand = async (worker) => {
  const { context, random, mark } = worker;
  const { session, handovers } = await openSession(worker);
  const handover = pickOne(
    worker,
    handovers.filter(({ status }) => status === "incomplete"),
  );
  const { id, permissions } = handover;
  const { acknowledgeIncoming, acknowledgeOutgoing, resolve, approve } = permissions;
  // A handover that can be resolved is finalized at once, without form or chance, and this errand
  // ends here.
  if (resolve) {
    return sendOnce(worker, {
      use: (host) => useHandover({ context, handover, currency: session.currency, host }),
      press: ({ finalize }) => finalize(),
      writing: ({ finalizing }) => finalizing,
      trace: { kind: "cashHandovers", where: { id, status: "complete" } },
    });
  }
  // Whoever may acknowledge does so in about nine of ten runs. The rest, and those who may not, go
  // on to approve or cancel.
  const acknowledges = (acknowledgeIncoming || acknowledgeOutgoing) && random.chance(0.9);
  // The incoming side goes first when both are allowed. With only the outgoing permission and a
  // hit the side is "outgoing"; on a miss it is "approval" if that is permitted, else
  // "cancellation".
  const side = acknowledges ? (acknowledgeIncoming ? "incoming" : "outgoing") : approve ? "approval" : "cancellation";
  // The amount is a constant and not the worker's own, because the two sides act in separate runs
  // and have to name the same sum. The reason is filled in every time, yet an acknowledgement is
  // expected to be stored without one.
  await sendMoney(worker, {
    use: (host) => useHandover({ context, handover, currency: session.currency, host }),
    frame: ({ acting }) => acting,
    fill: [({ change }) => change({ amount: "500", reason: mark })],
    // Here approve is the action of the hook and hides the permission of the same name above, so
    // the choice has to go by the side.
    press: ({ acknowledge, approve, cancel }) => (acknowledges ? acknowledge() : side === "approval" ? approve() : cancel()),
    trace: { kind: "cashHandovers", where: { id, events: [{ side, reason: acknowledges ? null : mark }] } },
  });
};

export const correctMovement: Errand = async (worker) => {
  const { context, mark } = worker;
  const { session, movements, deposits } = await openSession(worker);
  // Whether a movement can be corrected also depends on the deposit it was taken out for, found by
  // the id of the removal; for other movements that argument is undefined.
  const movement = pickOne(
    worker,
    movements.filter((one) =>
      canCorrectMovement(
        one,
        session.permissions,
        deposits.find(({ removalMovementId }) => removalMovementId === one.id),
      ),
    ),
  );
  await sendMoney(worker, {
    use: (host) => useMovementCorrection({ context, movement, host }),
    frame: ({ correction }) => correction,
    fill: [({ setReason }) => setReason(mark)],
    press: ({ record }) => record(),
    trace: { kind: "cashMovements", where: { id: movement.id, correction: { reason: mark } } },
  });
};

/**
 * Picks among the open sessions in which the worker may manage or at least record expenses; merely
 * seeing a session is not enough. The details are read after the choice, by its id, while the
 * session itself, with its permissions and active count, is the entry from the list.
 */
export async function openSession(worker: Worker) {
  const { sessions } = await worker.read((api) => api.cashSessions.list());
  const session: CashSession = pickOne(
    worker,
    sessions.filter(({ state, permissions: { manage, recordExpense } }) => state === "open" && (manage || recordExpense)),
  );
  const { movements, handovers, deposits } = await worker.read((api) => api.cashSessions.detail({ sessionId: session.id }));
  return { session, movements, handovers, deposits };
}
