/*
 * Tests the staff sync by playing a phone that applies each pulled page to its own map of rows,
 * then comparing that map with one filled from scratch. Equality of the two copies is the main
 * check, since it holds however the rows were split into pages. The tests share the sample gym and
 * its clock, which is set once at the start and moved on by the second test, so their order
 * matters.
 */
import { randomUUID } from "node:crypto";
import { members } from "@/server/records/members/member";
import { gym, owner, reception, server, trainer } from "@/server/testing/sample-gym";
import { connect, type SignedIn } from "@/server/testing/test-server";

type PulledPage = Awaited<ReturnType<SignedIn["api"]["staffSync"]["pull"]>>;
type Row = { id: string };

// Noon in Kolkata, so the gym's day and the UTC day are both 10 March.
beforeAll(() => server.service.clock.set("2031-03-10T06:30:00.000Z"));

/** Keeps a copy of the gym by the rules of the application: reset, rows by id, then tombstones. */
class Phone {
  /**
   * Keyed as `entity/id`, the two parts that a tombstone names.
   */
  readonly rows = new Map<string, Row>();
  profile: PulledPage["changes"]["businessProfile"];
  /**
   * Undefined until the first page has come, which is what asks for a snapshot.
   */
  private cursor: string | undefined;

  constructor(
    private readonly api: SignedIn["api"],
    private readonly limit = 500,
  ) {}

  /**
   * Fetches one page and applies it. The cursor is replaced only after the rows are in, and the
   * next call continues from it.
   */
  async nextPage(): Promise<PulledPage> {
    const page = await this.api.staffSync.pull({ cursor: this.cursor, limit: this.limit });
    const { branches, members, membershipPeriods, accessApprovals, visits, pendingPaymentReports, businessProfile } = page.changes;
    // The keys are the entity names that tombstones use, not the list names of the answer; with
    // other keys a tombstone would miss its row.
    const lists = { branch: branches, member: members, membershipPeriod: membershipPeriods, accessApproval: accessApprovals, visit: visits };
    const changes = Object.entries({ ...lists, paymentReport: pendingPaymentReports }).flatMap(([entity, rows]) => rows.map((row: Row) => ({ entity, row })));
    // Rows and tombstones share one limit, because each synced row of a page is sent either as a
    // record or as a tombstone.
    expect(changes.length + page.tombstones.length).toBeLessThanOrEqual(this.limit);
    // Clearing comes before the rows are set, or the first page of a new snapshot would be lost.
    if (page.resetLocal) this.rows.clear();
    for (const { entity, row } of changes) this.rows.set(`${entity}/${row.id}`, row);
    for (const { entity, id } of page.tombstones) this.rows.delete(`${entity}/${id}`);
    // The profile is sent only when it changed or the caller's mark did, so a page without it
    // keeps the earlier one.
    this.profile = businessProfile ?? this.profile;
    this.cursor = page.cursor;
    return page;
  }

  async pull(): Promise<PulledPage[]> {
    const pages = [await this.nextPage()];
    while (pages.at(-1)?.hasMore) pages.push(await this.nextPage());
    return pages;
  }

  /**
   * Sorted by key, so copies that received their rows in different orders read alike.
   */
  get copy() {
    return { rows: Object.fromEntries([...this.rows].sort(([a], [b]) => (a < b ? -1 : 1))), profile: this.profile };
  }
}

async function freshCopy(api: SignedIn["api"]) {
  const phone = new Phone(api);
  await phone.pull();
  return phone.copy;
}

// One write falls between every two pages, so changes hit rows already sent as well as rows still
// to come.
test("whatever is written while a snapshot is read and after it, the copy ends as a fresh one", async () => {
  const { api } = owner;
  const fence = { expectedAssignmentId: owner.assignmentId };
  const key = () => ({ requestKey: randomUUID() });
  const cash = { amountMinor: 5_000, currency: "INR", method: "cash", reportedMoneyAt: null, reportedExternalReference: null } as const;
  const moving = gym.member();
  gym.period(moving.id, { branchScope: "home" });
  // Nine rows a page keeps the snapshot unfinished after the first page, which the next line
  // checks.
  const phone = new Phone(api, 9);
  expect(await phone.nextPage()).toMatchObject({ resetLocal: true, hasMore: true });

  const [first] = gym.records.where(members, { status: "active" });
  const memberId = first?.id ?? "";
  const { branch } = await api.branches.create({ name: "Annex" });
  // Held as functions so that each write runs only when the loop reaches it. The same member is
  // renamed, archived and renamed again, and the new branch is deactivated, so the copy must end
  // with the latest state and not with one seen on the way.
  const writes = [
    () => api.members.update({ memberId, displayName: "Renamed Early" }),
    () => api.members.create({ displayName: "Asha New", ...key() }),
    () => api.attendanceVisits.record({ memberId, branchId: gym.branchId, ...key(), ...fence }),
    () => api.membershipPeriods.create({ memberId, planKind: "monthly" }),
    () => api.membershipPayments.report({ memberId, receivingBranchId: gym.branchId, ...cash, ...key() }),
    () => api.businessProfile.updateName({ name: "Harbour Club", ...key() }),
    () => api.branches.deactivate({ branchId: branch.id }),
    () => api.members.changeHomeBranch({ memberId: moving.id, homeBranchId: null }),
    () => api.members.archive({ memberId }),
    () => api.members.update({ memberId, displayName: "Renamed Late" }),
  ];
  for (const write of writes) {
    await write();
    // Neither the writes nor the unfinished snapshot may make the phone start over.
    expect((await phone.nextPage()).resetLocal).toBe(false);
  }
  await phone.pull();
  expect(phone.copy).toEqual(await freshCopy(api));
  expect(phone.rows.has(`branch/${branch.id}`)).toBe(false);

  const [report] = (await api.membershipPayments.queue()).reports.filter((candidate) => candidate.memberId === memberId);
  if (!report) throw new Error("The report is not in the queue.");
  const { id: reportId, assignmentId } = report;
  await api.membershipPayments.resolve({
    reportId,
    assignmentId,
    outcome: "not_paid",
    reason: "Never arrived",
    evidenceKind: "not_sent",
    evidenceReference: "Desk",
    ...key(),
  });
  // A resolved report is no longer open, so the feed's change to it arrives as a tombstone.
  const [news] = await phone.pull();
  expect(news?.tombstones).toEqual([{ entity: "paymentReport", id: reportId }]);
  expect(phone.copy).toEqual(await freshCopy(api));
  // With nothing new there is still one page, with empty lists and no more to follow.
  expect(await phone.pull()).toMatchObject([{ hasMore: false, tombstones: [], changes: { members: [], visits: [] } }]);
});

// No record is written between the two pulls; only the clock moves, so the ended membership has to
// reach the feed through the pull itself.
test("what a new day changes is sent on that day, and nothing else", async () => {
  const lastDay = gym.member({ displayName: "Ends Today" });
  const period = gym.period(lastDay.id, { startDate: "2031-02-11", lastValidDate: "2031-03-10" });
  const phone = new Phone(owner.api, 20);
  await phone.pull();
  server.service.clock.set("2031-03-10T18:31:00.000Z"); // one minute after midnight in Kolkata
  const pages = await phone.pull();
  expect(pages.flatMap(({ changes }) => changes.members)).toContainEqual(
    expect.objectContaining({ id: lastDay.id, membership: expect.objectContaining({ state: "ended" }) }),
  );
  expect(pages.flatMap(({ changes }) => changes.membershipPeriods)).toContainEqual(expect.objectContaining({ id: period.id, status: "ended" }));
  expect(pages).toHaveLength(1);
  // Thirty days before 11 March: 11 days back is 28 February, and 19 more is 9 February.
  expect(pages[0]?.changes.visitWindowStart).toBe("2031-02-09");
  expect(phone.copy).toEqual(await freshCopy(owner.api));
});

test("a cursor that says nothing here starts a new snapshot", async () => {
  const { cursor } = await owner.api.staffSync.pull({});
  const [era, sequence, ...rest] = cursor.split(".");
  // Three ways to be unknown: text that does not fit the cursor's pattern, another era, and a
  // sequence one beyond what the feed has reached.
  for (const unknown of ["nonsense", [randomUUID(), sequence, ...rest].join("."), [era, Number(sequence) + 1, ...rest].join(".")]) {
    await expect(owner.api.staffSync.pull({ cursor: unknown })).resolves.toMatchObject({ resetLocal: true, changes: { businessProfile: expect.any(Object) } });
  }
  await expect(owner.api.staffSync.pull({ cursor })).resolves.toMatchObject({ resetLocal: false });
});

test("payment reports come and go with the right to see them", async () => {
  const reports = (phone: Phone) => [...phone.rows.keys()].filter((row) => row.startsWith("paymentReport/"));
  const phone = new Phone(reception.api);
  await phone.pull();
  expect(reports(phone)).not.toEqual([]);
  // Changed rights change the caller's mark, so the next pull feeds all open reports again. Those
  // the caller may no longer see come as tombstones, and after the grant below they come back as
  // rows, both without a reset.
  gym.withoutRights(reception);
  await phone.pull();
  expect(reports(phone)).toEqual([]);
  gym.grant(reception, "finance.payment.confirm");
  const pages = await phone.pull();
  expect(pages[0]).toMatchObject({
    resetLocal: false,
    changes: { myPermissions: { finance: { grants: [{ capability: "finance.payment.confirm", branchId: null }] } } },
  });
  expect(phone.copy).toEqual(await freshCopy(reception.api));
  expect(reports(phone)).not.toEqual([]);
});

test("only ended access is refused with 403, because the phone then wipes its copy", async () => {
  await expect(trainer.api.staffSync.pull({})).resolves.toMatchObject({ changes: { myPermissions: { role: "trainer", staffCapabilities: [] } } });
  // A call with the cookie alone is turned down with 400, so the phone keeps its copy.
  await expect(connect(server.origin, { cookie: trainer.cookie }).staffSync.pull({})).rejects.toMatchObject({ status: 400 });
  await server.trial("access", { email: "trainer@tovrek.test", ended: true });
  await expect(trainer.api.staffSync.pull({})).rejects.toMatchObject({ status: 403 });
});
