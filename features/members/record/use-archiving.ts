/*
 * Switches a member between active and archived, with one table holding the procedure and the
 * wording for either direction. The current status picks the direction, a confirmed question
 * starts the save, and the member in the server's answer replaces the one in the open record.
 */
import { use } from "react";
import { gymApi } from "@/api/gym-api";
import { sendUnkeyed } from "@/data/saves/send-attempt";
import { useToldSave } from "@/data/saves/use-told-save";
import { confirmDialog } from "@/platform/page/confirm-dialog";
import { notSentYet } from "./not-sent-yet";
import { OpenRecord } from "./open-record";

type Status = "active" | "archived";
type ArchivingFacts = { businessId: string; memberId: string; status: Status };

/** Takes the member off the roster or back onto it, after a question. It needs the server; doing it twice changes nothing. */
export function useArchiving({ businessId, memberId, status }: ArchivingFacts) {
  const { memberName, amend } = use(OpenRecord);
  // Names the state to reach, which is also the key into `WAYS`: an active member takes the
  // `archived` entry and so calls `archive`.
  const wanted = status === "active" ? "archived" : "active";
  const { procedure, question, refused } = WAYS[wanted];
  const told = useToldSave({ title: question.confirmLabel, about: memberName, facts: status });
  const change = async () => {
    if (!(await confirmDialog(question))) return;
    // Not awaited: `change` ends once the save is started, and `busy` and `status` tell the rest.
    // If `notSentYet` returns an outcome, that stands and the server is not called.
    told.run(
      async () =>
        notSentYet(memberId) ??
        sendUnkeyed(async () => gymApi(businessId).members[procedure]({ memberId }), {
          saved: () => "",
          refused: () => refused,
          isThere: (newest: Status) => newest === wanted,
          amend: (member) => amend((record) => ({ ...record, member })),
        }),
    );
  };
  return { busy: told.busy, status: told.status, change };
}

/**
 * `as const` keeps the procedure names literal, which lets them index the client's typed methods.
 */
const WAYS = {
  archived: {
    procedure: "archive",
    question: {
      title: "Archive this member?",
      message: "The record and its history stay. They leave the active roster until restored.",
      cancelLabel: "Cancel",
      confirmLabel: "Archive",
      destructive: true,
    },
    refused: "The member was not archived. Try again.",
  },
  active: {
    procedure: "restore",
    question: { title: "Restore this member?", message: "The member returns to the active roster.", cancelLabel: "Cancel", confirmLabel: "Restore" },
    refused: "The member was not restored. Try again.",
  },
} as const;
