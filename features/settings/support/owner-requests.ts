import type { FailureKind } from "@/api/read-failure";
import { formatDateTime } from "@/ui/text/display-dates";
import type { StatusTone } from "@/ui/theme/theme";

/** What a gym's owner has asked of the people who run the service. All but the first two fields may be missing or new to this build. */
export type OwnerRequest = { id: string; requestType: string; submittedAt?: string; note?: string; status?: string };

export const ownerRequestTypeLabels = { gym_block: "Block this gym", gym_unblock: "Unblock this gym" } as const;

export type OwnerRequestType = keyof typeof ownerRequestTypeLabels;

export const ownerRequestStatusLabels = { pending: "Waiting for review", used: "Done", expired: "Expired", withdrawn: "Withdrawn" } as const;

const NOTE_MAX = 1000;

/** Where the request goes, below the address of the list, and what it says. */
export function ownerRequestBody({ requestType, note: typed }: { requestType: OwnerRequestType; note: string }) {
  const note = typed.trim().slice(0, NOTE_MAX);
  return requestType === "gym_unblock" ? { path: "/unblock", body: { note } } : { path: "", body: { requestType, note } };
}

/** Null for an answer that is no list; entries that nobody could name are left out. */
export function readOwnerRequests(answer: unknown): OwnerRequest[] | null {
  if (!Array.isArray(answer)) return null;
  return answer.flatMap((entry: Partial<Record<keyof OwnerRequest, unknown>> | null) => {
    const { id, requestType, submittedAt, note, status } = entry ?? {};
    if (typeof id !== "string" || typeof requestType !== "string") return [];
    return { id, requestType, submittedAt: textOf(submittedAt), note: textOf(note), status: textOf(status) };
  });
}

const textOf = (value: unknown) => (typeof value === "string" ? value : undefined);

type RequestRow = { key: string; title: string; detail: string; status: { label: string; tone: StatusTone } | null };

export function ownerRequestRow({ id, requestType, submittedAt, note, status }: OwnerRequest): RequestRow {
  return {
    key: id,
    title: labelIn(ownerRequestTypeLabels, requestType),
    detail: `Sent ${formatDateTime(submittedAt)}${note ? ` · ${note}` : ""}`,
    status: status ? { label: labelIn(ownerRequestStatusLabels, status), tone: STATUS_TONES.get(status) ?? "neutral" } : null,
  };
}

const STATUS_TONES = new Map<string, StatusTone>([
  ["pending", "warning"],
  ["used", "success"],
]);

/** A word that this build does not know stands for itself. */
function labelIn(labels: Readonly<Record<string, string>>, word: string): string {
  return Object.hasOwn(labels, word) ? (labels[word] ?? word) : word;
}

export const ownerRequestSentCopy = "Request sent. Tovrek support will review it.";

export function ownerRequestFailureCopy(kind: FailureKind): string {
  return kind === "forbidden" ? "Only the gym owner can send a support request." : "The request could not be sent. Try again.";
}
