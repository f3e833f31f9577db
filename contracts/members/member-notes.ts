/*
 * Describes the requests and answers for notes on a member, kept as a chain of revisions, and a
 * read-only list for the member's own application. The schemas come first, and the contract then
 * pairs them with routes. Create, revise and retract answer with the note and its currentRevision.
 * The id of that revision goes back as expectedRevisionId in the next revise or retract, which can
 * be refused because another edit came in between.
 */
import * as v from "valibot";
import { declare } from "@/contracts/fields/declare";
import { clientRefSchema, instant, lowerCasedUuid, nonEmptyText, text, trimmedText, uuidText } from "@/contracts/fields/fields";
import { MEMBER_NOTE_MAX_LENGTH } from "./member-values";

/**
 * Shared by create and revise: at least one character is needed, so a revision cannot blank a
 * note, and taking it away goes through retract.
 */
export const memberNoteBodySchema = trimmedText(1, MEMBER_NOTE_MAX_LENGTH);

export const memberNoteRequestKeySchema = clientRefSchema;

/**
 * Reading is looser than writing: the body may be null or empty here, while a written body has 1
 * to 4000 characters.
 */
export const memberNoteRevisionOutput = v.object({
  id: uuidText,
  body: v.nullable(text(0, MEMBER_NOTE_MAX_LENGTH)),
  /** True for the revision that retracted the note. */
  retracted: v.boolean(),
  memberVisible: v.boolean(),
  revisedByAssignmentId: uuidText,
  revisedByDisplayName: v.nullable(v.string()),
  createdAt: instant,
});

export const memberNoteOutput = v.object({
  id: uuidText,
  memberId: uuidText,
  branchId: v.nullable(uuidText),
  createdByAssignmentId: uuidText,
  createdByDisplayName: v.nullable(v.string()),
  createdAt: instant,
  currentRevision: memberNoteRevisionOutput,
});

export const listMemberNotesInput = v.strictObject({ memberId: lowerCasedUuid, includeRetracted: v.optional(v.boolean()) });

/**
 * There is no cursor, so 200 is a ceiling for the whole answer; the schema refuses a longer array
 * and does not shorten it.
 */
export const listMemberNotesOutput = v.object({ notes: v.pipe(v.array(memberNoteOutput), v.maxLength(200)) });

const noteFields = { memberId: lowerCasedUuid, noteId: lowerCasedUuid };

export const listMemberNoteRevisionsInput = v.strictObject(noteFields);

export const listMemberNoteRevisionsOutput = v.object({ revisions: v.pipe(v.array(memberNoteRevisionOutput), v.maxLength(200)) });

/**
 * The request key is required here, while createMemberInput leaves it optional. An absent
 * memberVisible stays undefined, because the schema sets no default.
 */
export const createMemberNoteInput = v.strictObject({
  memberId: lowerCasedUuid,
  body: memberNoteBodySchema,
  branchId: v.optional(v.nullable(lowerCasedUuid)),
  memberVisible: v.optional(v.boolean()),
  requestKey: memberNoteRequestKeySchema,
});

/**
 * The body must be sent even when just the visibility changes, since it is not optional.
 */
export const reviseMemberNoteInput = v.strictObject({
  ...noteFields,
  body: memberNoteBodySchema,
  memberVisible: v.optional(v.boolean()),
  /** The revision that the change is based on. */
  expectedRevisionId: lowerCasedUuid,
  requestKey: memberNoteRequestKeySchema,
});

/**
 * The object is strict and has no body field, so a retraction that carries text is refused.
 */
export const retractMemberNoteInput = v.strictObject({ ...noteFields, expectedRevisionId: lowerCasedUuid, requestKey: memberNoteRequestKeySchema });

/**
 * Each placeholder in a path has an input field of the same name, so rename the two together.
 */
export const memberNotesContract = {
  list: declare({
    method: "GET",
    path: "/members/{memberId}/notes",
    summary: "List a member's internal notes, newest first",
    input: listMemberNotesInput,
    output: listMemberNotesOutput,
    refuses: ["member not found", "note not found"],
  }),
  revisions: declare({
    method: "GET",
    path: "/members/{memberId}/notes/{noteId}/revisions",
    summary: "List one internal note revision history, newest first",
    input: listMemberNoteRevisionsInput,
    output: listMemberNoteRevisionsOutput,
    refuses: ["note not found"],
  }),
  create: declare({
    method: "POST",
    path: "/members/{memberId}/notes",
    summary: "Create an internal note with its first revision",
    successStatus: 201,
    input: createMemberNoteInput,
    output: memberNoteOutput,
    refuses: ["branch not found", "member not found", "member visibility requires owner or admin", "note not found"],
  }),
  revise: declare({
    method: "POST",
    path: "/members/{memberId}/notes/{noteId}/revisions",
    summary: "Append a revision to an internal note",
    successStatus: 201,
    input: reviseMemberNoteInput,
    output: memberNoteOutput,
    refuses: [
      "member visibility requires owner or admin",
      "member_visible_note_owner_admin_only",
      "note is already retracted",
      "note not found",
      "note was changed by another edit",
    ],
  }),
  retract: declare({
    method: "POST",
    path: "/members/{memberId}/notes/{noteId}/retract",
    summary: "Retract an internal note by appending a retracted revision",
    successStatus: 201,
    input: retractMemberNoteInput,
    output: memberNoteOutput,
    refuses: ["member_visible_note_owner_admin_only", "note is already retracted", "note not found", "note was changed by another edit"],
  }),
};

// Records of the members' own application.

export const memberVisibleNoteSchema = v.strictObject({
  gymName: nonEmptyText,
  memberNumber: nonEmptyText,
  noteId: uuidText,
  body: text(1, MEMBER_NOTE_MAX_LENGTH),
  createdAt: instant,
});

/**
 * The schema of an entry takes neither a null nor an empty body, so one such note would make the
 * whole list fail, as would a 51st entry.
 */
export const memberVisibleNotesOutput = v.strictObject({ notes: v.pipe(v.array(memberVisibleNoteSchema), v.maxLength(50)) });

export const memberVisibleNotes = declare({
  method: "GET",
  path: "/me/notes",
  summary: "Signed-in member's own visible notes",
  output: memberVisibleNotesOutput,
});
