/*
 * Plays the issue of a membership period, the writing, revising and retracting of notes, and the
 * change of a member's pass. openMember draws an active member for each of them, and openNote goes
 * on from there to one of the member's notes. The errands then give sendPlain a hook, the presses,
 * a way to tell when the form is busy or has failed, and the trace to look for.
 */
import { useNoteSave } from "@/features/members/notes/use-note-save";
import { useMemberPass } from "@/features/members/passes/use-member-pass";
import { usePeriodIssue } from "@/features/members/periods/use-period-issue";
import { type Errand, pickOne, type Worker } from "./errand";
import { problemOf, sendPlain } from "./plain-form";

/** The form alone, without the list around it. */
const NO_NOTES = { notes: null, take: () => undefined };
/**
 * Handed to send as its second argument; the answer is no because there is no list on this screen.
 */
const isNotSeen = () => false;

export const issuePeriod: Errand = async (worker) => {
  const { businessId } = worker.context;
  const { id: memberId } = await openMember(worker);
  await sendPlain(worker, {
    use: (onRecorded) => usePeriodIssue({ businessId, memberId, onRecorded }),
    // Until the state has left "pending", the first press would have no settled form to act on.
    isReady: ({ state }) => state.status !== "pending",
    // The first press checks the dates, the second records them.
    press: [({ isReady, submit }) => isReady || submit(), ({ isReady, submit }) => isReady && submit()],
    isBusy: ({ recording }) => recording,
    // A failed state has its own message, which goes before the form's problem.
    failure: ({ state, problem }) => (state.status === "failed" ? state.message : problem),
    trace: { kind: "membershipPeriods", where: { memberId } },
  });
};

export const writeNote: Errand = async (worker) => {
  const { mark } = worker;
  const { businessId } = worker.context;
  const { id: memberId } = await openMember(worker);
  await sendPlain(worker, {
    use: (onSaved) => useNoteSave({ businessId, write: "create", list: NO_NOTES, onSaved }),
    press: [({ send }) => send({ memberId, branchId: null, body: mark }, isNotSeen)],
    isBusy: ({ busy }) => busy,
    failure: problemOf,
    trace: { kind: "noteRevisions", where: { body: mark } },
  });
};

/**
 * The trace asks for the note's id as well as the new text, so a new note with that text would not
 * match.
 */
export const reviseNote: Errand = async (worker) => {
  const { businessId, memberId, noteId, expectedRevisionId } = await openNote(worker);
  await sendPlain(worker, {
    use: (onSaved) => useNoteSave({ businessId, write: "revise", list: NO_NOTES, onSaved }),
    press: [({ send }) => send({ memberId, noteId, expectedRevisionId, body: worker.mark }, isNotSeen)],
    isBusy: ({ busy }) => busy,
    failure: problemOf,
    trace: { kind: "noteRevisions", where: { noteId, body: worker.mark } },
  });
};

export const retractNote: Errand = async (worker) => {
  // The rest holds memberId, noteId and expectedRevisionId, which is what send takes; the business
  // goes to the hook.
  const { businessId, ...note } = await openNote(worker);
  await sendPlain(worker, {
    use: (onSaved) => useNoteSave({ businessId, write: "retract", list: NO_NOTES, onSaved }),
    press: [({ send }) => send(note, isNotSeen)],
    isBusy: ({ busy }) => busy,
    failure: problemOf,
    trace: { kind: "noteRevisions", where: { noteId: note.noteId, retracted: true } },
  });
};

export const changePass: Errand = async (worker) => {
  const { businessId } = worker.context;
  const { id: memberId } = await openMember(worker);
  const { assignmentId } = await worker.read((api) => api.attendanceVisits.context());
  const passes = await worker.read((api) => api.memberPasses.list({ memberId }));
  // Decides what the trace expects: with an active pass the change revokes it, and without one,
  // null, it issues a pass. It must be read before the press, which alters this.
  const previousPassId = passes.active?.passId ?? null;
  await sendPlain(worker, {
    use: () => useMemberPass({ businessId, memberId, assignmentId, passes, onIssued: () => true }),
    press: [({ change }) => change()],
    isBusy: ({ busy }) => busy,
    // A pass without its token is issued all the same.
    failure: (form) => problemOf(form).replace(/^The pass was issued.*/, ""),
    endsSilently: true,
    trace: { kind: "memberPassEvents", where: { memberId, action: previousPassId ? "revoke" : "issue", previousPassId } },
  });
};

async function openNote(worker: Worker) {
  const { businessId } = worker.context;
  const { id: memberId } = await openMember(worker);
  const { notes } = await worker.read((api) => api.memberNotes.list({ memberId }));
  // The revision current at this read is the one that the write names as expected. If others
  // revise the note in the meantime, the form still sends the older id.
  const { id: noteId, currentRevision } = pickOne(worker, notes);
  return { businessId, memberId, noteId, expectedRevisionId: currentRevision.id };
}

/**
 * Reads the list anew at each call, so two calls in one errand may return the same member.
 * Archived members are left out; with no active one, pickOne throws NothingToDo.
 */
export async function openMember(worker: Worker) {
  const { members } = await worker.read((api) => api.members.list({}));
  return pickOne(
    worker,
    members.filter(({ status }) => status === "active"),
  );
}
