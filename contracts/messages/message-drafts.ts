/*
 * Describes the call that drafts a message for one member from a purpose, a language and an
 * optional note. Nothing in its answer says that the message was sent.
 */
import * as v from "valibot";
import { declare } from "@/contracts/fields/declare";
import { lowerCasedUuid, text, trimmedText } from "@/contracts/fields/fields";
import { MESSAGE_DRAFT_LANGUAGES, MESSAGE_DRAFT_MAX_LENGTH, MESSAGE_DRAFT_NOTE_MAX_LENGTH, MESSAGE_DRAFT_PURPOSES } from "./message-draft-values";

export const messageDraftPurposeSchema = v.picklist(MESSAGE_DRAFT_PURPOSES);

export const messageDraftLanguageSchema = v.picklist(MESSAGE_DRAFT_LANGUAGES);

/**
 * `memberId` also fills the path. A note can be left out.
 */
export const messageDraftInput = v.strictObject({
  memberId: lowerCasedUuid,
  purpose: messageDraftPurposeSchema,
  language: messageDraftLanguageSchema,
  note: v.optional(trimmedText(1, MESSAGE_DRAFT_NOTE_MAX_LENGTH)),
});

/**
 * The text can't be empty, and `source` tells whether it came from the AI or a template.
 */
export const messageDraftOutput = v.object({ text: text(1, MESSAGE_DRAFT_MAX_LENGTH), source: v.picklist(["ai", "template"]) });

export const messageDraftsContract = {
  draft: declare({
    method: "POST",
    changesNothingShown: true,
    path: "/members/{memberId}/message-drafts",
    summary: "Draft a short WhatsApp message for one member",
    input: messageDraftInput,
    output: messageDraftOutput,
    refuses: ["member not found", "the daily limit of drafts is reached"],
  }),
};
