import { readFailure } from "@/api/read-failure";

/** "unavailable" stands for every failure that says nothing about the session or a right. */
export type ReadFailureKind = "unauthorized" | "forbidden" | "unavailable";
type ReadOutcome<Data> = { ok: true; data: Data } | { ok: false; kind: ReadFailureKind };

/** Never fails. */
export async function readOutcome<Data>(load: () => Promise<Data>): Promise<ReadOutcome<Data>> {
  try {
    return { ok: true, data: await load() };
  } catch (error) {
    return { ok: false, kind: isUnauthorized(error) ? "unauthorized" : isForbidden(error) ? "forbidden" : "unavailable" };
  }
}

const isUnauthorized = (error: unknown) => says(error, "UNAUTHORIZED", 401);
const isForbidden = (error: unknown) => says(error, "FORBIDDEN", 403);

function says(error: unknown, code: string, status: number): boolean {
  const told = readFailure(error);
  return told.code === code || told.status === status;
}
