/*
 * Corrects one attendance visit through the correction form. It reads the worker's own rights, a
 * branch and that branch's day, then picks a visit that those rights allow to be corrected. The
 * form must be previewed before it is saved, and the mark, given as the reason, identifies the
 * correction.
 */
import { useCorrection } from "@/features/attendance/corrections/use-correction";
import { correctionsOffered } from "@/features/attendance/day/attendance-rights";
import { requireBusinessApi } from "@/features/finance/kit/business-api";
import { type Errand, NothingToDo, pickOne } from "./errand";
import { sendPlain } from "./plain-form";

export const correctVisit: Errand = async (worker) => {
  const { context, random, mark, read } = worker;
  const own = await read((api) => api.attendanceVisits.context());
  const { id: branchId } = pickOne(worker, await read((api) => api.branches.list()));
  const { timezone, visits } = await read((api) => api.attendanceVisits.dayList({ branchId }));
  const visit = pickOne(
    worker,
    visits.filter((one) => correctionsOffered(own, one)),
  );
  const { accountId, businessId } = context;
  const isOpen = visit.checkedOutAt === null;
  const facts = { api: requireBusinessApi(businessId), accountId, businessId, assignmentId: own.assignmentId, timezone, visit };
  // The order of filling matters: a held correction is discarded first, and the last step stops
  // the errand unless the preview succeeded.
  await sendPlain(worker, {
    // The form's closing is what counts as saved here.
    use: (onSaved) => useCorrection({ ...facts, onClose: onSaved }),
    fill: [
      ({ phase, discard }) => phase.name === "held" && discard(),
      ({ chooseKind }) => chooseKind(isOpen || random.chance(0.5) ? "invalidate" : "checkout_remove"),
      ({ change }) => change({ reason: mark }),
      ({ preview }) => preview(),
      ({ phase }) => {
        if (phase.name !== "previewed") throw new NothingToDo();
      },
    ],
    press: [({ save }) => save()],
    isBusy: ({ busy }) => busy,
    failure: ({ error }) => error,
    trace: { kind: "visitCorrections", where: { visitId: visit.id, reason: mark } },
  });
};
