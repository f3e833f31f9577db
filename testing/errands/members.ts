import { useNoteSave } from "@/features/members/notes/use-note-save";
import { useMemberPass } from "@/features/members/passes/use-member-pass";
import { usePeriodIssue } from "@/features/members/periods/use-period-issue";
import { type Errand, pickOne, type Worker } from "./errand";
import { sendPlain } from "./plain-form";

export const issuePeriod: Errand = async (worker) => {
  const { businessId } = worker.context;
  const { id: memberId, displayName: memberName } = await openMember(worker);
  await sendPlain(worker, {
    use: (onRecorded) => usePeriodIssue({ businessId, memberId, memberName, onRecorded }),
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

export const reviseNote: Errand = async (worker) => {
  const { businessId, memberId, noteId, expectedRevisionId } = await openNote(worker);
  await sendPlain(worker, {
    use: (onSaved) => ({ onSaved, ...useNoteSave(businessId, "revise") }),
    press: [({ send, onSaved }) => send({ memberId, noteId, expectedRevisionId, body: worker.mark }, onSaved)],
    isBusy: ({ busy }) => busy,
    failure: ({ error }) => error,
    trace: { kind: "noteRevisions", where: { noteId, body: worker.mark } },
  });
};

export const retractNote: Errand = async (worker) => {
  const { businessId, ...note } = await openNote(worker);
  await sendPlain(worker, {
    use: (onRetracted) => ({ onRetracted, ...useNoteSave(businessId, "retract") }),
    press: [({ send, onRetracted }) => send(note, onRetracted)],
    isBusy: ({ busy }) => busy,
    failure: ({ error }) => error,
    trace: { kind: "noteRevisions", where: { noteId: note.noteId, retracted: true } },
  });
};

export const changePass: Errand = async (worker) => {
  const { businessId } = worker.context;
  const { id: memberId } = await openMember(worker);
  const { assignmentId } = await worker.read((api) => api.attendanceVisits.context());
  const passes = await worker.read((api) => api.memberPasses.list({ memberId }));
  const previousPassId = passes.active?.passId ?? null;
  await sendPlain(worker, {
    use: () => useMemberPass({ businessId, memberId, assignmentId, passes, onIssued: () => undefined }),
    press: [({ change }) => change()],
    isBusy: ({ busy }) => busy,
    failure: ({ error }) => error,
    endsSilently: true,
    trace: { kind: "memberPassEvents", where: { memberId, action: previousPassId ? "revoke" : "issue", previousPassId } },
  });
};

async function openNote(worker: Worker) {
  const { businessId } = worker.context;
  const { id: memberId } = await openMember(worker);
  const { notes } = await worker.read((api) => api.memberNotes.list({ memberId }));
  const { id: noteId, currentRevision } = pickOne(worker, notes);
  return { businessId, memberId, noteId, expectedRevisionId: currentRevision.id };
}

export async function openMember(worker: Worker) {
  const { members } = await worker.read((api) => api.members.list({}));
  return pickOne(
    worker,
    members.filter(({ status }) => status === "active"),
  );
}
