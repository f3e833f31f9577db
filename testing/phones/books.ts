import type { GymServer } from "./gym-server";
import type { DeskSave } from "./phone-program";

type VisitRecord = { id: string; requestKey: string; arrivedAt: string; checkedOutAt: string | null };

/** The records of the server that saves can make. */
export type Books = {
  visits: VisitRecord[];
  members: { displayName: string }[];
  reports: { amountMinor: number; method: string }[];
  corrections: { visitId: string; kind: string }[];
};

export async function readBooks(server: GymServer): Promise<Books> {
  return {
    visits: await server.records("visits"),
    members: await server.records("members"),
    reports: await server.records("paymentReports"),
    corrections: await server.records("visitCorrections"),
  };
}

/** How often a save stands in the books, by its content where a record may have come under another key. */
export function countEffects({ visits, members, reports, corrections }: Books, key: string, save: DeskSave): number {
  const wasTakenBack = ({ id }: VisitRecord) => corrections.some(({ visitId, kind }) => visitId === id && kind === "checkout_remove");
  switch (save.kind) {
    case "checkIn":
    case "missedVisit":
      return visits.filter((visit) => visit.requestKey === key).length;
    case "checkOut":
      return visits.filter((visit) => isVisit(visit, save.visitId) && (visit.checkedOutAt !== null || wasTakenBack(visit))).length;
    case "addMember":
      return members.filter(({ displayName }) => displayName === save.displayName).length;
    case "cashReport":
      return reports.filter(({ amountMinor }) => amountMinor === save.amountMinor).length;
  }
}

/** The visit of an id that phones use, which may still be a local one. */
function isVisit({ id, requestKey }: VisitRecord, visitId: string): boolean {
  return id === visitId || `local:${requestKey}` === visitId;
}
