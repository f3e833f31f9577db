/*
 * Runs the browser's client against a pretend server made of two variables: `signedIn` is the
 * cookie that all tabs share, and `onTheWay` loses, holds, refuses or lets through each request.
 * The tests bring about a sign-out that the server has not confirmed, then check who counts as
 * signed in while it is repeated or somebody else signs in. The mark of such a sign-out lies in
 * secure storage, so a second client finds it as another tab or a reloaded page would.
 */
import { secureStorage } from "@/platform/storage/secure-storage";
import { createAuthClient } from "./auth-client";

/** The browser's cookie, which a request takes along as it leaves, and not as it is made. */
let signedIn: string | null;
/** What becomes of a request before it leaves; it goes no further where something answers it. */
let onTheWay: (path: string) => Promise<Response | undefined>;

const openTab = () =>
  createAuthClient({
    baseURL: "",
    scheme: "tovrek",
    // The cookie is read and changed only after the wait, so a sign-out that was held ends the
    // session of whoever is signed in when it is let go.
    async send(request, init) {
      const path = String(request);
      const refusal = await onTheWay(path);
      if (refusal) return refusal;
      if (path === "/sign-out") signedIn = null;
      if (path === "/sign-in/email-otp") signedIn = JSON.parse(String(init?.body)).email;
      return Response.json(signedIn && { user: { id: signedIn } });
    },
  });

type Tab = ReturnType<typeof openTab>;

/**
 * Rejects as `fetch` does without a connection, so `signOut` rejects too; a refusal would resolve
 * with an `error`.
 */
const noAnswer = async () => {
  throw new TypeError("Failed to fetch");
};
const enter = (tab: Tab, email: string) => tab.signIn.emailOtp({ email, otp: "123456" });
const whoIsThere = async (tab: Tab) => (await tab.getSession()).data?.user.id ?? null;
/**
 * A session read starts the repeated sign-out without waiting for it, so a test has to give it
 * time before looking at `signedIn`.
 */
const aMoment = () => new Promise((resolve) => setTimeout(resolve, 50));

// A mark left by the test before would keep Asha out of the next one.
beforeEach(async () => {
  await secureStorage.deleteItem("tovrek_sign_out_unconfirmed");
  signedIn = "Asha";
  onTheWay = async () => undefined;
});
afterEach(() => jest.restoreAllMocks());

test("a lost sign-out that another tab is repeating ends before the next person signs in", async () => {
  const [tab, other] = [openTab(), openTab()];
  onTheWay = noAnswer;
  await expect(tab.signOut()).rejects.toThrow();

  const { promise: isFree, resolve: letGo } = Promise.withResolvers<void>();
  let isFirst = true;
  // Holds only the first sign-out, which is the other tab's repetition; it keeps the lock until
  // `letGo`.
  onTheWay = async (path) => {
    if (path !== "/sign-out" || !isFirst) return;
    isFirst = false;
    await isFree;
  };
  expect(await whoIsThere(other)).toBeNull();
  await aMoment();
  // The lock is taken, so this tab skips its own repetition and waits its turn. Were Rani's
  // request sent now, the held sign-out would clear her cookie afterwards.
  const entering = enter(tab, "Rani");
  await aMoment();
  letGo();
  await entering;
  await aMoment();
  expect([signedIn, await whoIsThere(tab), await whoIsThere(other)]).toEqual(["Rani", "Rani", "Rani"]);
});

test("no tab repeats a lost sign-out while the next person signs in", async () => {
  const [tab, other] = [openTab(), openTab()];
  onTheWay = noAnswer;
  await expect(tab.signOut()).rejects.toThrow();

  const { promise: isSent, resolve: noteSent } = Promise.withResolvers<void>();
  const { promise: isFree, resolve: letGo } = Promise.withResolvers<void>();
  onTheWay = async (path) => {
    // The tab's own repetition gets lost as well.
    if (path === "/sign-out") return noAnswer();
    // Only the sign-in gets this far, so from here on the first tab holds the lock.
    noteSent();
    await isFree;
  };
  const entering = enter(tab, "Rani");
  await isSent;
  // The sign-in is already past this hook. A repetition from the other tab would now arrive just
  // after it and sign Rani out; the lock has to keep it from being sent.
  onTheWay = () => entering.then(() => undefined);
  expect(await whoIsThere(other)).toBeNull();
  await aMoment();
  letGo();
  await entering;
  await aMoment();
  expect([signedIn, await whoIsThere(other)]).toEqual(["Rani", "Rani"]);
});

test.each([400, 403, 429, 503])("a sign-out refused with %i keeps its owner out, and is repeated", async (status) => {
  const tab = openTab();
  onTheWay = async () => Response.json({ code: "REFUSED", message: "" }, { status });
  expect((await tab.signOut()).error).toMatchObject({ status });
  onTheWay = async () => undefined;
  // As after a reload.
  expect(await whoIsThere(openTab())).toBeNull();
  // The null above came from the mark alone, as `signedIn` was still Asha; the repetition gets
  // through in this moment.
  await aMoment();
  expect(signedIn).toBeNull();
});

test.each([
  { disk: "takes nothing", failing: ["setItem", "deleteItem"] as const },
  { disk: "does not even give what it has", failing: ["getItem", "setItem", "deleteItem"] as const },
])("a disk that $disk keeps nobody signed in, and nobody out", async ({ failing }) => {
  const tab = openTab();
  // Stored while the disk still works. Where only writing fails, the mark stays readable for good,
  // and what the tab remembers has to outweigh it.
  await secureStorage.setItem("tovrek_sign_out_unconfirmed", "1");
  for (const work of failing) jest.spyOn(secureStorage, work).mockRejectedValue(new Error("QuotaExceededError"));
  await enter(tab, "Asha");
  expect(await whoIsThere(tab)).toBe("Asha");
  await tab.signOut();
  expect([signedIn, await whoIsThere(tab)]).toEqual([null, null]);

  await enter(tab, "Rani");
  onTheWay = noAnswer;
  await expect(tab.signOut()).rejects.toThrow();
  expect(await whoIsThere(tab)).toBeNull();
  onTheWay = async () => undefined;
  await whoIsThere(tab);
  await aMoment();
  expect(signedIn).toBeNull();
});
