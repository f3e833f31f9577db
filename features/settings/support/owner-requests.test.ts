/*
 * Checks the plain functions behind support requests: how a draft becomes a path and body, and how
 * a server answer becomes rows.
 */
import { ownerRequestBody, ownerRequestRow, readOwnerRequests } from "./owner-requests";

test("a note is trimmed before it is cut, and an unblocking has an address of its own", () => {
  // One space and 1200 letters: cutting first would keep the space among the 1000 and leave only
  // 999 letters.
  const { path, body } = ownerRequestBody({ requestType: "gym_block", note: ` ${"n".repeat(1200)}` });
  expect([path, body]).toEqual(["", { requestType: "gym_block", note: "n".repeat(1000) }]);
  expect(ownerRequestBody({ requestType: "gym_unblock", note: "  " })).toEqual({ path: "/unblock", body: { note: "" } });
});

test("whatever has an id and a type is listed, with what can be told of it", () => {
  // The first four entries lack a text id or a text type and are dropped. The unknown words
  // "gym_sell" and "lost" are kept and shown as they are.
  const saved = readOwnerRequests([
    null,
    "text",
    { id: 5, requestType: "gym_block" },
    { id: "a" },
    { id: "b", requestType: "gym_sell", status: "lost" },
    { id: "c", requestType: "gym_block" },
  ]);
  expect(saved?.map(ownerRequestRow)).toEqual([
    { key: "b", title: "gym_sell", detail: "Sent —", status: { label: "lost", tone: "neutral" } },
    { key: "c", title: "Block this gym", detail: "Sent —", status: null },
  ]);
  // A list wrapped in an object gives null, not an empty list, so a malformed answer cannot pass
  // for "no requests".
  expect(readOwnerRequests({ requests: [] })).toBeNull();
});
