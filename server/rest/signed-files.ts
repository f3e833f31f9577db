/*
 * Serves a stored file at an address that carries its own signature. The address is rebuilt from
 * its gym, file and expiry and has to equal the one that was asked for.
 */
import { timingSafeEqual } from "node:crypto";
import type { Service } from "@/server/calls/service";
import { FILES_PATH, files, signedFilePath } from "@/server/store/files";
import { Records } from "@/server/store/records";

/** Gives a stored file to whoever holds its signed address; a plain image element sends no headers. */
export function answerFile(request: Request, { store, clock }: Service): Response {
  const { pathname, search, searchParams } = new URL(request.url);
  const [gymId = "", fileId = ""] = pathname.slice(FILES_PATH.length).split("/");
  const expires = Number(searchParams.get("expires"));
  const given = Buffer.from(pathname + search);
  const expected = Buffer.from(signedFilePath(store, { gymId, fileId, expires }));
  // timingSafeEqual throws on buffers of unequal length, so the lengths are compared first.
  if (given.length !== expected.length || !timingSafeEqual(given, expected)) return new Response("Forbidden", { status: 403 });
  // The address counts in seconds and the clock in milliseconds; an expired address gets the same
  // 404 as a missing file.
  const file = expires * 1000 > clock.time ? new Records(store, gymId).get(files, fileId) : undefined;
  if (!file) return new Response("Not found", { status: 404 });
  return new Response(Buffer.from(file.base64, "base64"), {
    headers: { "content-type": file.contentType, "x-content-type-options": "nosniff", "cache-control": "no-store" },
  });
}
