/*
 * Tests the platform adapters in a real browser: a page that carries them is opened, they are
 * called inside it, and the outcome is compared with what the browser stores or shows. Functions
 * given to evaluate run in the page and see nothing of this module, so values go in as arguments,
 * and whatever a later call needs is kept on window. Tests about several tabs open two pages in
 * one context, which share their storage. Each test gets a fresh context and so starts with empty
 * storage.
 */
import { readFileSync } from "node:fs";
import { expect, test } from "@playwright/test";
import { seriousFindings } from "../page-checks";
import type { PlatformPage } from "./page-script";
import { openPlatformPage } from "./platform-page";

/**
 * Exists for the type checker only; the object itself is set by the script in the page.
 */
declare global {
  interface Window {
    platformPage: PlatformPage;
  }
}

test("the browser's database keeps the rules of every database adapter", async ({ context }) => {
  const page = await openPlatformPage(context);
  // The names come from the page because the suite is bundled there. A step for each makes a
  // failure name its rule.
  for (const rule of await page.evaluate(() => window.platformPage.databaseRules)) {
    await test.step(rule, () => page.evaluate((name) => window.platformPage.checkDatabaseRule(name), rule));
  }
});

test("what the browser stores of a gym and of the secrets holds no readable name", async ({ context }) => {
  const page = await openPlatformPage(context);
  await page.evaluate(async () => {
    await window.platformPage.fillGym();
    await window.platformPage.secureStorage.setItem("session", "Asha Verma");
  });

  const stored = await page.evaluate(readBrowserStorage);
  expect(stored.databases).toEqual(["tovrek-gym-files", "tovrek-gym-secrets"]);
  // Makes sure that real content was collected; without it the two searches below could pass on
  // nothing.
  expect(stored.bytes).toBeGreaterThan(8192);
  expect(stored.text).not.toContain("Asha");
  // A plain SQLite file begins with these words, so finding them would mean that the database lies
  // there unencrypted.
  expect(stored.text).not.toContain("SQLite format");
  expect(stored.localStorage).toBe(0);
});

test("a secret comes back in another tab and can be deleted", async ({ context }) => {
  const page = await openPlatformPage(context);
  // The value holds a letter outside ASCII, so it also shows that text survives the way to bytes
  // and back.
  await page.evaluate(() => window.platformPage.secureStorage.setItem("a:b", "Ω value"));
  const again = await openPlatformPage(context);
  const read = await again.evaluate(async () => {
    const { secureStorage } = window.platformPage;
    const first = await secureStorage.getItem("a:b");
    await secureStorage.deleteItem("a:b");
    // The entries are evaluated in order and the deletion was awaited, so the second read must
    // give null.
    return [first, await secureStorage.getItem("a:b")];
  });
  expect(read).toEqual(["Ω value", null]);
});

test("a secret that was not erased can be read under the new key, in every tab", async ({ context }) => {
  const [page, other] = [await openPlatformPage(context), await openPlatformPage(context)];
  await page.evaluate(() => window.platformPage.secureStorage.setItem("look", "dark"));
  // The other tab reads once before the erasing, so that its second read happens in a page that
  // has already worked with the earlier state.
  expect(await other.evaluate(() => window.platformPage.secureStorage.getItem("look"))).toBe("dark");
  const written = await page.evaluate(async () => {
    const { secureStorage, eraseDeletedItems } = window.platformPage;
    // Erasing and three writes start together, without waiting for each other; none of the writes
    // may be lost, whichever comes first.
    await Promise.all([eraseDeletedItems(), ...["a", "b", "c"].map((name) => secureStorage.setItem(name, name))]);
    return Promise.all(["a", "b", "c"].map((name) => secureStorage.getItem(name)));
  });
  expect(written).toEqual(["a", "b", "c"]);
  expect(await other.evaluate(() => window.platformPage.secureStorage.getItem("look"))).toBe("dark");
});

test("a full disk fails a write, which leaves nothing behind, and the next one that fits goes through", async ({ context }) => {
  const page = await openPlatformPage(context);
  const storage = await context.newCDPSession(page);
  const { origin } = new URL(page.url());
  // Room for the small filled gym, but not for the photo of 600,000 random bytes that is added
  // next.
  await storage.send("Storage.overrideQuotaForOrigin", { origin, quotaSize: 300_000 });
  await page.evaluate(async () => {
    const db = await window.platformPage.openFilledGym();
    const add = (id: string) => db.transaction(() => db.exec("INSERT INTO members (id, photo) VALUES (?, randomblob(600000))", [id]));
    // An open database cannot leave the page, so two functions that use it are left on window for
    // the later calls.
    Object.assign(window, { add, ids: async () => (await db.queryAll<{ id: string }>("SELECT id FROM members ORDER BY id")).map(({ id }) => id) });
  });
  const add = (id: string) => page.evaluate((member) => (window as unknown as { add: (id: string) => Promise<void> }).add(member), id);
  await expect(add("m2")).rejects.toThrow("disk I/O error");
  // Without a size, the command lifts the limit again.
  await storage.send("Storage.overrideQuotaForOrigin", { origin });
  await add("m3");
  // "m1" comes with the filled gym. "m2" failed and must have left no row, while "m3" went through
  // on the same open database.
  expect(await page.evaluate(() => (window as unknown as { ids: () => Promise<string[]> }).ids())).toEqual(["m1", "m3"]);
});

test("after a full disk nothing is opened before the room that was tried out is free again", async ({ context }) => {
  const page = await openPlatformPage(context);
  const storage = await context.newCDPSession(page);
  // Enough for the trial of the room or for what follows it, not for both.
  await storage.send("Storage.overrideQuotaForOrigin", { origin: new URL(page.url()).origin, quotaSize: 27_000_000 });
  const members = await page.evaluate(async () => {
    // Sets by hand the mark of an earlier full disk, so that opening has to try out the room
    // first.
    localStorage.setItem("tovrek-gym disk was full", "");
    return (await window.platformPage.openFilledGym()).queryAll("SELECT id FROM members");
  });
  expect(members).toEqual([{ id: "m1" }]);
  // The mark has to be gone after an opening that worked; otherwise each later one would find it
  // again.
  expect(await page.evaluate(() => localStorage.length)).toBe(0);
});

test("after the browser has cleared its storage, secrets and databases begin anew without a reload", async ({ context }) => {
  const page = await openPlatformPage(context);
  await page.evaluate(async () => {
    await window.platformPage.secureStorage.setItem("session", "Asha Verma");
    // This database stays open while the storage is cleared, so the test also covers a handle that
    // has lost its files.
    Object.assign(window, { db: await window.platformPage.openFilledGym() });
  });
  const storage = await context.newCDPSession(page);
  await storage.send("Storage.clearDataForOrigin", { origin: new URL(page.url()).origin, storageTypes: "all" });
  const after = await page.evaluate(async () => {
    const { db } = window as unknown as { db: Awaited<ReturnType<PlatformPage["openFilledGym"]>> };
    const { secureStorage, database, openFilledGym } = window.platformPage;
    // The order matters: the secret is read before a new one is written, and the files are listed
    // after the old handle is closed but before the gym is filled again. The empty list thus shows
    // that closing wrote nothing back.
    const secret = await secureStorage.getItem("session");
    await secureStorage.setItem("session", "Rani Paul");
    const isLost = db.isLost?.();
    await db.close();
    const files = await database.listDriverDbFiles();
    const again = await openFilledGym();
    return { secret, isLost, files, written: await secureStorage.getItem("session"), members: await again.queryAll("SELECT id FROM members") };
  });
  expect(after).toEqual({ secret: null, isLost: true, files: [], written: "Rani Paul", members: [{ id: "m1" }] });
  // Compares only the names and the count; the stored bytes differ from run to run.
  expect(await page.evaluate(readBrowserStorage)).toMatchObject({ databases: ["tovrek-gym-files", "tovrek-gym-secrets"], localStorage: 0 });
});

test("deleting a gym's file in one tab starts another tab that has it open anew", async ({ context }) => {
  const [first, second] = [await openPlatformPage(context), await openPlatformPage(context)];
  await first.evaluate(() => window.platformPage.fillGym());
  await second.evaluate(async () => {
    // Lives only as long as this document. Once it is missing, the page must have been loaded
    // anew.
    Object.assign(window, { before: true });
    await window.platformPage.database.openDriverDb("suite-gym.db");
  });
  await first.evaluate(() => window.platformPage.database.deleteDriverDb("suite-gym.db"));
  // Both conditions are needed: the mark also disappears while the new document is still loading,
  // before its script has set the adapters.
  await second.waitForFunction(() => "platformPage" in window && !("before" in window));
  // The tab that started anew must not have created the deleted file again.
  expect(await second.evaluate(() => window.platformPage.database.listDriverDbFiles())).toEqual([]);
});

test("a question is asked in a dialog that a keyboard and a screen reader can use", async ({ context }) => {
  const page = await openPlatformPage(context);
  await page.setViewportSize({ width: 320, height: 480 });
  const ask = (cancelLabel?: string) =>
    page.evaluateHandle((label) => {
      const options = { title: "Switch gym?", message: "2 saves wait on this device.", confirmLabel: "Switch anyway", cancelLabel: label, destructive: true };
      // The promise is wrapped in an object because evaluateHandle waits for a promise that is
      // returned bare, and this one settles only when the question is answered.
      return { answer: window.platformPage.confirmDialog(options) };
    }, cancelLabel);
  const dialog = page.getByRole("alertdialog", { name: "Switch gym?" });

  const refused = await ask("Stay");
  await expect(dialog).toHaveAccessibleDescription("2 saves wait on this device.");
  // The focus starts on the button that declines, so a hasty Enter does not confirm something
  // destructive.
  await expect(page.getByRole("button", { name: "Stay" })).toBeFocused();
  // Colours differ between the schemes, so the accessibility check has to run in each.
  for (const scheme of ["light", "dark"] as const) {
    await page.evaluate((shown) => window.platformPage.showColorScheme(shown), scheme);
    expect(await seriousFindings(page, "dialog")).toEqual([]);
  }
  await page.keyboard.press("Escape");
  await expect(dialog).toBeHidden();
  // Escape counts as declining: the waiting promise gives false.
  expect(await refused.evaluate(({ answer }) => answer)).toBe(false);

  const agreed = await ask();
  // Without a label for cancelling, only the confirming button is shown.
  await expect(dialog.getByRole("button")).toHaveCount(1);
  await page.getByRole("button", { name: "Switch anyway" }).click();
  expect(await agreed.evaluate(({ answer }) => answer)).toBe(true);
});

test("an announcement is put into a live region and taken away again", async ({ context }) => {
  const page = await openPlatformPage(context);
  await page.evaluate(() => window.platformPage.announce("Check-in recorded"));
  await expect(page.locator("[aria-live=polite]")).toHaveText("Check-in recorded");
  // The region is emptied again, so an old message is not left there for a screen reader to come
  // across.
  await expect(page.locator("[aria-live=polite]")).toHaveText("");
  // A dialog silences all that is not in it.
  await page.evaluate(() => {
    const { confirmDialog, announce } = window.platformPage;
    // Not awaited, since the question stays open until the click below, and the announcement has
    // to fall into that time.
    void confirmDialog({ title: "Switch gym?", message: "", confirmLabel: "Switch" });
    announce("Saved");
  });
  await expect(page.getByRole("alertdialog").locator("[aria-live=polite]")).toHaveText("Saved");
  await page.getByRole("button", { name: "Switch" }).click();
  // A sheet that has closed is still drawn while it moves away.
  await page.evaluate(() => {
    const sheet = document.createElement("dialog");
    // Keeps the closed dialog drawn, as a sheet is during its closing movement.
    sheet.style.display = "block";
    document.body.append(sheet);
    sheet.showModal();
    window.platformPage.announce("Member added");
    sheet.close();
  });
  // The text must outlast the closing of the sheet it was announced over, and stand in one place
  // only.
  await expect(page.getByText("Member added")).toHaveCount(1);
});

test("the connection and its changes are told", async ({ context }) => {
  const page = await openPlatformPage(context);
  await page.evaluate(() => {
    const heard: (boolean | null)[] = [];
    const end = window.platformPage.subscribeNetworkState(({ connected }) => {
      heard.push(connected);
      // Ends the subscription from within its own callback, after the second change.
      if (heard.length === 2) end();
    });
    Object.assign(window, { heard });
  });
  await context.setOffline(true);
  // The browser tells only whether there is a connection, so whether the internet can be reached
  // stays unknown.
  expect(await page.evaluate(() => window.platformPage.readNetworkState())).toEqual({ connected: false, internetReachable: null });
  await context.setOffline(false);
  await context.setOffline(true);
  // Three changes were made: off, on, off. The last came after the subscription had ended and must
  // not be heard.
  expect(await page.evaluate(() => (window as unknown as { heard: unknown }).heard)).toEqual([false, true]);
});

test("a shared text file is saved under its name, and a report is printed as a page of its own that runs no script", async ({ context }) => {
  const page = await openPlatformPage(context);
  // Waiting starts before the sharing, or a quick download could be missed.
  const saved = page.waitForEvent("download");
  await page.evaluate(async () => {
    const { writeCacheFile, shareFile } = window.platformPage;
    await shareFile(await writeCacheFile("report.csv", "\uFEFFa,b\r\n"), { mimeType: "text/csv", dialogTitle: "report.csv" });
  });
  const download = await saved;
  expect(download.suggestedFilename()).toBe("report.csv");
  // Reading as UTF-8 keeps the byte order mark, so the comparison also shows that it and the CRLF
  // came through.
  expect(readFileSync(await download.path(), "utf8")).toBe("\uFEFFa,b\r\n");

  const printed = await page.evaluate(async () => {
    // The frame goes once its page was printed.
    const gone = new Promise<string[]>((resolve) => {
      // Replaces the removal of frames, so that the content can be read at the very moment when
      // the adapter is done with the frame.
      HTMLIFrameElement.prototype.remove = function () {
        resolve([this.contentDocument?.title ?? "", this.contentDocument?.querySelector("p")?.textContent ?? ""]);
      };
    });
    const { printToPdf, shareFile } = window.platformPage;
    // The script would leave its mark on the page around the frame if it ran.
    const html = "<title>x</title><p>Collected</p><script>parent.scriptRan = true</script>";
    await shareFile(await printToPdf(html), { mimeType: "application/pdf", dialogTitle: "report-1.pdf" });
    return gone;
  });
  // The title comes from the file name without its ending, not from the "x" in the document.
  expect(printed).toEqual(["report-1", "Collected"]);
  expect(await page.evaluate(() => "scriptRan" in window)).toBe(false);
});

test("a chosen photo comes back as the JPEG of its middle square", async ({ context }) => {
  const page = await openPlatformPage(context);
  const chooser = page.waitForEvent("filechooser");
  // Not awaited: it settles only after the file has been handed over below.
  const picked = page.evaluate(() => window.platformPage.pickSquarePhoto());
  const drawn = await page.evaluate(() => {
    const canvas = document.createElement("canvas");
    [canvas.width, canvas.height] = [300, 100];
    // Blackens the middle third of a picture of 300 by 100. The middle square begins at (300 -
    // 100) / 2 = 100, so it is exactly this part.
    canvas.getContext("2d")?.fillRect(100, 0, 100, 100);
    return canvas.toDataURL("image/png").split(",")[1]!;
  });
  await (await chooser).setFiles({ name: "member.png", mimeType: "image/png", buffer: Buffer.from(drawn, "base64") });
  const size = await page.evaluate(
    async (base64) => {
      const image = new Image();
      image.src = `data:image/jpeg;base64,${base64}`;
      await image.decode();
      const canvas = document.createElement("canvas");
      [canvas.width, canvas.height] = [image.width, image.height];
      const context = canvas.getContext("2d")!;
      context.drawImage(image, 0, 0);
      // JPEG changes colours slightly, so a red value below 20 passes as black.
      return [image.width, image.height, context.getImageData(2, 50, 1, 1).data[0]! < 20];
    },
    await picked,
  );
  expect(size).toEqual([100, 100, true]);
});

/** All that the page's storage holds, as one text. */
async function readBrowserStorage() {
  // All helpers are declared inside, because only this function's own source is sent to the page.
  const ask = <Result>(request: IDBRequest<Result>) =>
    new Promise<Result>((resolve, reject) => {
      request.onsuccess = () => resolve(request.result);
      request.onerror = () => reject(request.error);
    });
  const pieces: Uint8Array[] = [];
  const collect = (value: unknown): void => {
    // Buffers need their own branches, since Object.values finds no bytes in them. A view adds
    // only the part it covers, not the whole buffer behind it. Numbers and other plain values are
    // left out.
    if (value instanceof ArrayBuffer) pieces.push(new Uint8Array(value));
    else if (ArrayBuffer.isView(value)) pieces.push(new Uint8Array(value.buffer, value.byteOffset, value.byteLength));
    else if (typeof value === "string") pieces.push(new TextEncoder().encode(value));
    else if (typeof value === "object" && value !== null) for (const inner of Object.values(value)) collect(inner);
  };
  // Sorted, so that tests can compare the names with a fixed list.
  const databases = (await indexedDB.databases()).map(({ name }) => name ?? "").sort();
  for (const name of databases) {
    const database = await ask(indexedDB.open(name));
    for (const store of database.objectStoreNames) collect(await ask(database.transaction(store).objectStore(store).getAll()));
    // A connection left open could block a later deletion or upgrade of the database.
    database.close();
  }
  // Latin-1 gives one character for each byte, so ASCII text is found even amid binary data. The
  // line breaks keep a match from arising across two neighbouring pieces.
  return {
    databases,
    bytes: pieces.reduce((sum, piece) => sum + piece.length, 0),
    text: pieces.map((piece) => new TextDecoder("latin1").decode(piece)).join("\n"),
    localStorage: localStorage.length,
  };
}
