import { useNoteSave } from "@/features/members/notes/use-note-save";
import { usePeriodIssue } from "@/features/members/periods/use-period-issue";
import { type Errand, pickOne, type Worker } from "./errand";
import { sendPlain } from "./plain-form";

export const issuePeriod: Errand = async (worker) => {
  const { businessId } = worker.context;
  const { id: memberId } = await openMember(worker);
  await sendPlain(worker, {
    use: (onRecorded) => usePeriodIssue({ businessId, memberId, onRecorded }),
    isReady: ({ state }) => state.status !== "pending",
    // The first press checks the dates, the second records them.
    press: [({ isReady, submit }) => isReady || submit(), ({ isReady, submit }) => isReady && submit()],
    isBusy: ({ recording }) => recording,
    failure: ({ state, failure }) => (state.status === "failed" ? state.message : failure),
    trace: { kind: "membershipPeriods", where: { memberId } },
  });
};

export const writeNote: Errand = async (worker) => {
  const { mark } = worker;
  const { businessId } = worker.context;
  const { id: memberId } = await openMember(worker);
  await sendPlain(worker, {
    use: (onSaved) => ({ onSaved, ...useNoteSave(businessId, "create") }),
    press: [({ send, onSaved }) => send({ memberId, branchId: null, body: mark }, onSaved)],
    isBusy: ({ busy }) => busy,
    failure: ({ error }) => error,
    trace: { kind: "noteRevisions", where: { body: mark } },
  });
};

async function openMember(worker: Worker) {
  const { members } = await worker.read((api) => api.members.list({}));
  return pickOne(
    worker,
    members.filter(({ status }) => status === "active"),
  );
}
