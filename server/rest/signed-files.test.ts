/*
 * Checks over HTTP that a file's link opens that file alone and only for a time. A second file is
 * stored so that its id can be tried in the first one's link.
 */
import { randomUUID } from "node:crypto";
import { fileLink, files } from "@/server/store/files";
import { owner, server } from "@/server/testing/sample-gym";

test("a signed address opens its file without headers until it expires, and no other", async () => {
  const { gymId } = owner;
  const records = server.records(gymId);
  const [one, other] = ["one", "other"].map((text) =>
    server.service.store.write(() => records.put(files, { id: randomUUID(), contentType: "image/png", base64: Buffer.from(text).toString("base64") })),
  );
  if (!one || !other) throw new Error("No files were stored.");
  const url = server.origin + fileLink(server.service.store, { gymId, fileId: one.id, time: Date.now() }).path;
  const read = async (address: string) => {
    const response = await fetch(address);
    return response.ok ? response.text() : response.status;
  };
  expect(await read(url)).toBe("one");
  expect(await read(url.replace(one.id, other.id))).toBe(403);
  // Moving the expiry to a later time breaks the link too.
  expect(await read(url.replace(/expires=\d/, "expires=9"))).toBe(403);
  server.service.clock.set(new Date(Date.now() + 3_600_000).toISOString());
  expect(await read(url)).toBe(404);
  server.service.clock.set(null);
  // The clock is back first, so this 404 comes from the removed file and not from expiry.
  server.service.store.write(() => records.remove(files, one.id));
  expect(await read(url)).toBe(404);
});
