/*
 * Plays changes to a member's record: contact data, home branch, referrer, archiving, measurements
 * and the invitation. An errand draws its member, leaves early with NothingToDo if the role or the
 * data does not allow the change, and describes the form to sendPlain. Contact and branch edits
 * share sendEdit, and both measurement errands share sendMeasurement. Where a field of an existing
 * record changes, the trace names the member by id and puts the new value under sets; a
 * measurement is found by its note.
 */
import { useMemberEdit } from "@/features/members/edit/use-member-edit";
import { useMemberInvitation } from "@/features/members/invitation/use-member-invitation";
import { readMeasurementAccess } from "@/features/members/measurements/measurement-access";
import { useMeasurementForm } from "@/features/members/measurements/use-measurement-form";
import { useArchiving } from "@/features/members/record/use-archiving";
import { useMemberReferral } from "@/features/members/referral/use-member-referral";
import { type Errand, NothingToDo, pickOne, type Worker } from "./errand";
import { openMember } from "./members";
import { problemOf, sendPlain } from "./plain-form";

export const editContact: Errand = async (worker) => {
  const { random, mark } = worker;
  const member = await openMember(worker);
  // Keeps the digits of the mark: "Errand 12" becomes "0012", and 12345 stays as it is and makes
  // the phone number one digit longer. Different numbers thus give different contacts.
  const digits = mark.replace(/\D/g, "").padStart(4, "0");
  const contacts = [{ phone: `+91 98000 0${digits}` }, { email: `member${digits}@tovrek.test` }];
  // By its name the desk knows a new member.
  const contact = random.pick(member.displayName.startsWith("New Member") ? contacts : [...contacts, { displayName: mark }]);
  await sendEdit(worker, member, contact);
};

/**
 * In a business with one branch the filter leaves nothing, and pickOne ends the errand.
 */
export const changeHomeBranch: Errand = async (worker) => {
  const member = await openMember(worker);
  const branches = await worker.read((api) => api.branches.list());
  const { id: homeBranchId } = pickOne(
    worker,
    branches.filter(({ id }) => id !== member.homeBranchId),
  );
  await sendEdit(worker, member, { homeBranchId });
};

/**
 * The changes serve twice, as the form's input and as the values that the trace expects
 * afterwards, so their keys must be names of member fields.
 */
async function sendEdit(worker: Worker, member: Member, changes: Partial<Pick<Member, "displayName" | "phone" | "email" | "homeBranchId">>): Promise<void> {
  const { businessId, role } = worker.context;
  const mayMove = role !== "reception";
  // Contact edits have no homeBranchId and pass for reception too.
  if (changes.homeBranchId && !mayMove) throw new NothingToDo();
  await sendPlain(worker, {
    // The form has no callback for a save, so its closing is taken as the sign.
    use: (onSaved) => useMemberEdit({ businessId, member, mayMove, onClose: onSaved }),
    fill: [({ change }) => change(changes as Record<string, string>)],
    press: [({ submit }) => submit()],
    isBusy: ({ busy }) => busy,
    failure: problemOf,
    trace: { kind: "members", where: { id: member.id }, sets: changes },
  });
}

export const changeReferrer: Errand = async (worker) => {
  const { businessId } = worker.context;
  const { id: memberId } = await openMember(worker);
  const { id, displayName: label } = await openMember(worker);
  // The two draws are independent and may hit the same member, who cannot be their own referrer.
  if (worker.context.role === "reception" || id === memberId) throw new NothingToDo();
  await sendPlain(worker, {
    // The hook takes no callback; change does. It is put beside the hook's own values so that
    // press can reach it.
    use: (onChanged) => ({ onChanged, ...useMemberReferral({ businessId, memberId, known: null }) }),
    press: [({ change, onChanged }) => change({ id, label }, onChanged)],
    isBusy: ({ busy }) => busy,
    failure: problemOf,
    trace: { kind: "memberReferrals", where: { id: memberId }, sets: { referrerMemberId: id } },
  });
};

/** The desk needs some members to work with. */
const FEWEST_ACTIVE = 8;

export const archiveOrRestore: Errand = async (worker) => {
  const { businessId } = worker.context;
  const { members } = await worker.read((api) => api.members.list({}));
  const active = members.filter(({ status }) => status === "active");
  // With nine active members anybody may be drawn, so archiving is possible; with eight or fewer,
  // archived ones alone, so the errand can just restore. This keeps archiving from emptying the
  // list that openMember draws from.
  const member = pickOne(worker, active.length > FEWEST_ACTIVE ? members : members.filter(({ status }) => status === "archived"));
  // Read before the press, since the trace expects the opposite status.
  const isActive = member.status === "active";
  await sendPlain(worker, {
    use: () => useArchiving({ businessId, memberId: member.id, status: member.status }),
    press: [({ change }) => change()],
    isBusy: ({ busy }) => busy,
    failure: problemOf,
    endsSilently: true,
    trace: { kind: "members", where: { id: member.id }, sets: { status: isActive ? "archived" : "active" } },
  });
};

/**
 * Without an entry the form records a new measurement.
 */
export const recordMeasurement: Errand = (worker) => sendMeasurement(worker, () => null);

/**
 * Throws NothingToDo if the member has no measurements to correct.
 */
export const correctMeasurement: Errand = (worker) => sendMeasurement(worker, (entries) => pickOne(worker, entries));

async function sendMeasurement(worker: Worker, choose: (entries: readonly Measurement[]) => Measurement | null): Promise<void> {
  const { random, mark, read } = worker;
  const { businessId } = worker.context;
  const { id: memberId } = await openMember(worker);
  // Asked before the list is read. An answer other than "allowed" ends the errand, also one that
  // merely says that access is not known.
  if ((await readMeasurementAccess(businessId)).kind !== "allowed") throw new NothingToDo();
  const { measurements } = await read((api) => api.bodyMeasurements.list({ memberId }));
  const entry = choose(measurements);
  await sendPlain(worker, {
    use: (onSaved) => useMeasurementForm({ businessId, memberId, entry, onSaved }),
    fill: [({ change }) => change("weightKg", String(random.between(50, 120))), ({ change }) => change("note", mark)],
    press: [({ submit }) => submit()],
    isBusy: ({ busy }) => busy,
    failure: ({ problem }) => problem,
    trace: { kind: "measurementRevisions", where: { note: mark } },
  });
}

export const inviteMember: Errand = async (worker) => {
  const { businessId } = worker.context;
  const { id: memberId, email } = await openMember(worker);
  if (!email) throw new NothingToDo();
  await sendPlain(worker, {
    use: (onSent) => {
      const invitation = useMemberInvitation({ businessId, memberId, address: email, canSend: true });
      // The hook has no callback for success, so a muted status is taken as sent. This runs while
      // the hook renders, hence possibly more than once for one invitation.
      if (invitation.status?.tone === "muted") onSent();
      return invitation;
    },
    press: [({ ask }) => ask()],
    isBusy: ({ sending }) => sending,
    failure: problemOf,
    trace: { kind: "memberInvitations", where: { id: memberId }, sets: { email } },
  });
};

/**
 * Taken from what openMember returns, so the type follows the api's list of members.
 */
type Member = Awaited<ReturnType<typeof openMember>>;
/**
 * The form's entry may be null for a new measurement; the null is removed here and added again
 * where choose may return it.
 */
type Measurement = NonNullable<Parameters<typeof useMeasurementForm>[0]["entry"]>;
