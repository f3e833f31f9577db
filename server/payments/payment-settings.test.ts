/*
 * Runs the payment settings, the gateway's set-up and the allocation of online payments through
 * the API of a sample gym, as its owner and as a receptionist. Most settings are changed with an
 * expected version and a request key, and the tests tell the two apart: a repeated key replays the
 * first answer, while a new key with an old version is refused. Rights are taken away and granted
 * within a test. Within each test the order of the steps matters, since later ones build on the
 * versions and records that earlier ones left.
 */
import { branches } from "@/server/records/gyms";
import { gym, owner, reception, server } from "@/server/testing/sample-gym";

/**
 * Matches a refusal by its status; the message only has to be a string, unless a test passes one.
 */
const refused = (status: number, error: unknown = expect.any(String)) => ({ status, data: { error } });

test("the way of collecting changes once for each version, and a stale version is told before anything else", async () => {
  const { version, mode } = await owner.api.paymentCollection.get();
  await expect(reception.api.paymentCollection.update({ expectedVersion: version, mode: "cash" })).rejects.toMatchObject(refused(403));
  // Setting the mode that is already in force is refused, and leaves the version as it was, so the
  // next line can still use it.
  await expect(owner.api.paymentCollection.update({ expectedVersion: version, mode })).rejects.toMatchObject(refused(400));
  const { collection } = await owner.api.paymentCollection.update({ expectedVersion: version, mode: "cash" });
  expect(collection).toMatchObject({ mode: "cash", chosen: true, version: version + 1 });
  // The mode is cash by now, so this request is both stale and without a change. The 409 instead
  // of a 400 shows that the version is compared first.
  await expect(owner.api.paymentCollection.update({ expectedVersion: version, mode: "cash" })).rejects.toMatchObject(refused(409));
});

test("a receiving account is managed within the scope of the right", async () => {
  // Starts from no rights, so that the one granted at this branch is all that the receptionist
  // has.
  gym.withoutRights(reception);
  gym.grant(reception, "finance.receiving_accounts.manage", gym.branchId);
  const account = { branchId: gym.branchId, kind: "upi_vpa" as const, label: "Second desk", requestKey: "desk" };
  // An account without a branch lies outside a right that was granted for one branch.
  await expect(reception.api.receivingAccounts.create({ ...account, branchId: null })).rejects.toMatchObject(refused(403));
  const created = await reception.api.receivingAccounts.create(account);
  // The same key gives the first answer again, marked as replayed. The next line sends the same
  // account under a new key, which counts as a second account and is refused.
  expect(await reception.api.receivingAccounts.create(account)).toEqual({ ...created, replayed: true });
  await expect(reception.api.receivingAccounts.create({ ...account, requestKey: "other" })).rejects.toMatchObject(refused(409));

  const id = created.accounts.find(({ label }) => label === account.label)?.id ?? "";
  // Ids are the same in either case.
  const change = { id: id.toUpperCase(), expectedVersion: 1, active: false, requestKey: "off" };
  await expect(reception.api.receivingAccounts.update({ ...change, branchId: null })).rejects.toMatchObject(refused(403));
  const { accounts } = await reception.api.receivingAccounts.update(change);
  expect(accounts.find((changed) => changed.id === id)).toMatchObject({ active: false, label: account.label, branchId: gym.branchId, version: 2 });
  // The account is at version 2 now. The key is new, so that this is judged as a fresh request and
  // not replayed.
  await expect(reception.api.receivingAccounts.update({ ...change, requestKey: "stale" })).rejects.toMatchObject(refused(409));
});

test("a tax rate has a version of its own, and the base currency is that of the gym", async () => {
  const before = await owner.api.taxSettings.get();
  // No id and version 0 ask for a new rate. 2800 basis points are 28 percent.
  const rate = { rateId: null, expectedVersion: 0, name: "Luxury", rateBasisPoints: 2800, effectiveFrom: "2031-04-01", enabled: true, requestKey: "rate" };
  const { settings } = await owner.api.taxSettings.upsertRate(rate);
  expect(settings.version).toBe(before.version);
  // The name differs only in its capital letter, which does not make it another rate.
  await expect(owner.api.taxSettings.upsertRate({ ...rate, name: "luxury", requestKey: "twice" })).rejects.toMatchObject(refused(409));
  const rateId = settings.rates.find(({ name }) => name === "Luxury")?.id ?? "";
  await owner.api.taxSettings.upsertRate({ ...rate, rateId, expectedVersion: 1, rateBasisPoints: 4000, requestKey: "higher" });
  // The change to 4000 basis points used up version 1, so a second change that expects it is
  // stale.
  await expect(owner.api.taxSettings.upsertRate({ ...rate, rateId, expectedVersion: 1, requestKey: "stale" })).rejects.toMatchObject(refused(409));

  const fields = { taxRegistrationStatus: "unregistered" as const, taxRegistrationNumber: null, taxEnabled: false, requestKey: "tax" };
  const update = { ...fields, expectedVersion: before.version, baseCurrency: "KWD" as const };
  await expect(reception.api.taxSettings.update(update)).rejects.toMatchObject(refused(403));
  expect((await owner.api.taxSettings.update(update)).settings).toMatchObject({
    baseCurrency: "KWD",
    currencyMinorUnitExponent: 3,
    version: before.version + 1,
  });
  // The expected version is old by now, yet the repeated key is answered from the first run. The
  // replay does not raise the version, so the next line expects only one more than at the start.
  expect((await owner.api.taxSettings.update(update)).replayed).toBe(true);
  await owner.api.taxSettings.update({ ...update, baseCurrency: "INR", expectedVersion: before.version + 1, requestKey: "back" });
});

const credentials = { mode: "live" as const, keyId: "rzp_live_abcdef123", keySecret: "key-secret-1234", webhookSecret: "hook-secret-1234" };

test("the gateway's secrets never come back, and its address is told once", async () => {
  // The steps below need a gym without a gateway: there is nothing to enable, and a key id alone
  // does not make a complete set-up.
  await owner.api.razorpayConfig.remove();
  await expect(owner.api.razorpayConfig.setEnabled({ enabled: true })).rejects.toMatchObject(refused(404));
  await expect(owner.api.razorpayConfig.save({ keyId: credentials.keyId })).rejects.toMatchObject(refused(400));
  const saved = await owner.api.razorpayConfig.save(credentials);
  expect(saved).toMatchObject({ webhookPath: expect.stringMatching(/^\/webhooks\//), config: { enabled: false, keyIdLast4: "f123", hasKeySecret: true } });
  // Only the save that made the address tells it. Reading the set-up gives null, and a new token
  // gives another address.
  expect((await owner.api.razorpayConfig.get()).webhookPath).toBeNull();
  expect((await owner.api.razorpayConfig.rotateWebhookToken()).webhookPath).not.toBe(saved.webhookPath);

  // Searches the stored records themselves, not just the answers. The token is the last part of
  // the webhook's path.
  const kept = JSON.stringify(await server.trial("records?kind=gatewayConfigs"));
  for (const secret of [credentials.keySecret, credentials.webhookSecret, saved.webhookPath?.split("/").at(-1) ?? ""]) expect(kept).not.toContain(secret);
  await expect(reception.api.razorpayConfig.get()).rejects.toMatchObject(refused(403));
});

test("two gyms can't use the same credentials", async () => {
  const newcomer = server.signIn("new@tovrek.test");
  const second = await newcomer.base.onboardingOwner({ fullName: "New", businessName: "New Gym", city: "Kochi", timezone: "Asia/Kolkata", currency: "INR" });
  const api = newcomer.forGym(second.businessId);
  await owner.api.razorpayConfig.save(credentials);
  await expect(api.razorpayConfig.save(credentials)).rejects.toMatchObject(refused(409));
  // Removing the set-up also gives up the claim on the key id, so that the second gym can save the
  // same credentials.
  await owner.api.razorpayConfig.remove();
  expect((await api.razorpayConfig.save(credentials)).config.configured).toBe(true);
  expect((await api.membershipPayments.endpoints.list()).endpoints).toHaveLength(3);
});

test("an online payment settles invoices once, while the gym collects online", async () => {
  await server.trial("capture", { amountMinor: 150_000 });
  await server.trial("capture", { amountMinor: 150_000, testMode: true });
  // The list has the newest first, so the test-mode payment, captured second, comes before the
  // live one.
  const [trial, capture] = (await owner.api.razorpayPayments.captures.list()).captures;
  if (!trial || !capture) throw new Error("Both payments are listed.");
  expect((await owner.api.razorpayPayments.events()).events[0]).toMatchObject({ captureId: trial.id, eventType: "payment.captured" });

  const { id: memberId } = gym.member();
  const issue = async (priceMinor: number) => {
    const membershipPeriodId = gym.period(memberId, { priceMinor }).id;
    return (await owner.api.membershipInvoices.issue({ membershipPeriodId, requestKey: `online ${priceMinor}` })).invoice.id;
  };
  const [named, other] = [await issue(100_000), await issue(30_000)];
  // Names only the first invoice. Its 100000 and the advance of 50000 make up the captured 150000,
  // and the second invoice is left for the advance to find.
  const allocations = [{ invoiceId: named, amountMinor: 100_000 }];
  const allocate = (captureId: string, idempotencyKey: string) =>
    owner.api.razorpayPayments.captures.allocate({ captureId, receivingBranchId: gym.branchId, allocations, retainedAdvanceMinor: 50_000, idempotencyKey });
  const collect = async (mode: "cash" | "razorpay") => {
    const { version, mode: current } = await owner.api.paymentCollection.get();
    // The mode is changed only if it differs, because an update without a change is refused.
    if (current !== mode) await owner.api.paymentCollection.update({ expectedVersion: version, mode });
  };
  await collect("cash");
  // The key `allocate-1` is used again below and succeeds there, so a refused attempt does not use
  // up its key.
  await expect(allocate(capture.id, "allocate-1")).rejects.toMatchObject(refused(400));
  await collect("razorpay");
  await expect(allocate(trial.id, "allocate-2")).rejects.toMatchObject(refused(400));
  const done = await allocate(capture.id, "allocate-1");
  // The invoice of 30000 that nobody named is paid from the advance of 50000, which leaves 20000.
  expect(done.allocation).toMatchObject({ retainedAdvanceMinor: 20_000, allocations: [...allocations, { invoiceId: other, amountMinor: 30_000 }] });
  expect(await allocate(capture.id, "allocate-1")).toEqual({ ...done, replayed: true });
  // A new key is no replay, so the capture is found to be allocated already.
  await expect(allocate(capture.id, "allocate-3")).rejects.toMatchObject(refused(409));
  const { report, confirmations } = await owner.api.membershipPayments.history({ reportId: done.allocation.reportId });
  expect([report.status, report.method, confirmations[0]?.allocations[0]?.invoiceId]).toEqual(["resolved", "razorpay", named]);

  const showsWithRightAt = async (branchId: string) => {
    gym.withoutRights(reception);
    gym.grant(reception, "finance.payment.confirm", branchId);
    const seen = (await reception.api.razorpayPayments.captures.list()).captures.map(({ id }) => id);
    return [seen.includes(trial.id), seen.includes(capture.id)];
  };
  // Takes the second active branch, where no money of this test was received.
  const [, elsewhere] = gym.records.where(branches, { status: "active" });
  expect(await showsWithRightAt(gym.branchId)).toEqual([true, true]);
  // Money belongs to no branch until it is allocated.
  expect(await showsWithRightAt(elsewhere!.id)).toEqual([true, false]);
});
