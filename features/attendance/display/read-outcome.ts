/*
 * Turns a load that may reject into a plain value: the data, or a kind that sets an UNAUTHORIZED
 * refusal apart from other failures.
 */
import { isRefusedAs, readFailure } from "@/api/read-failure";

export type DisplayRead<Data> = { ok: true; data: Data } | { ok: false; kind: "unauthorized" | "unavailable" };

/** A read of the display's screens. Never fails. */
export async function readOutcome<Data>(load: () => Promise<Data>): Promise<DisplayRead<Data>> {
  try {
    return { ok: true, data: await load() };
  } catch (error) {
    return { ok: false, kind: isRefusedAs("UNAUTHORIZED", readFailure(error)) ? "unauthorized" : "unavailable" };
  }
}
