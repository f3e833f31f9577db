import { isRefusedAs, readFailure } from "@/api/read-failure";

/** "unavailable" stands for every failure that says nothing about the session or a right. */
export type ReadFailureKind = "unauthorized" | "forbidden" | "unavailable";
type ReadOutcome<Data> = { ok: true; data: Data } | { ok: false; kind: ReadFailureKind };

/** Never fails. */
export async function readOutcome<Data>(load: () => Promise<Data>): Promise<ReadOutcome<Data>> {
  try {
    return { ok: true, data: await load() };
  } catch (error) {
    const failure = readFailure(error);
    return { ok: false, kind: isRefusedAs("UNAUTHORIZED", failure) ? "unauthorized" : isRefusedAs("FORBIDDEN", failure) ? "forbidden" : "unavailable" };
  }
}
