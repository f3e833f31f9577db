/*
 * Declares the request and response shapes for a platform operator's incident cases and binds them
 * to HTTP routes through declare. A case is opened, has findings recorded against it, is contained
 * by suspending or retiring sign-in methods, and is closed; external reports are recorded under
 * the same case. Each write to an existing case sends an expectedVersion, and each write answers
 * with the case's state and version, which gives the caller the number for its next write. Inputs
 * are strict and refuse unknown keys, while the single-case outputs drop them on parsing.
 */
import * as v from "valibot";
import { declare } from "@/contracts/fields/declare";
import { clientRefSchema, instant, integerFrom, nonNegativeInteger, positiveInteger, trimmedText, uuidText } from "@/contracts/fields/fields";
import { maskedMethod } from "./platform-accounts";

const incidentStateSchema = v.picklist(["open", "reviewed", "contained", "closed"]);

export const noticeStatusSchema = v.picklist(["queued", "sent_to_dev_outbox", "sent_to_provider", "sending_to_provider", "unavailable", "unsafe", "failed"]);

const externalReportStatus = v.picklist(["prepared", "submitted", "acknowledged", "failed"]);

const longText = trimmedText(1, 2000);

const references = v.pipe(v.array(trimmedText(1, 256)), v.maxLength(20));

/**
 * At least one method is required here, so neither findings nor containment can be sent with an
 * empty list. The schema does not compare entries, so the same id given twice passes and counts
 * twice towards the 20.
 */
const affectedMethods = v.pipe(v.array(uuidText), v.minLength(1), v.maxLength(20));

/**
 * Spread into each input that writes to an existing case. Versions start at 1, so 0 is refused and
 * cannot stand for a case without a version.
 */
const incident = { incidentId: uuidText, expectedVersion: integerFrom(1, 2_000_000_000) };

/**
 * There is no expectedVersion because no case exists yet; clientRef is the caller's own reference
 * instead. methodRefs may be omitted or empty at this stage, unlike the affected methods that
 * findings and containment demand.
 */
export const openIncidentInput = v.strictObject({
  clientRef: clientRefSchema,
  accountRef: uuidText,
  linkedIncidentId: v.optional(uuidText),
  methodRefs: v.optional(v.pipe(v.array(uuidText), v.maxLength(20))),
  summary: longText,
  provenanceRefs: v.optional(references),
});

export const recordFindingsInput = v.strictObject({
  ...incident,
  findings: trimmedText(1, 4000),
  evidenceRefs: v.optional(references),
  affectedMethods,
});

export const recordExternalReportInput = v.strictObject({
  ...incident,
  status: externalReportStatus,
  channel: trimmedText(1, 200),
  reference: v.optional(trimmedText(1, 1000)),
  note: v.optional(longText),
});

export const containIncidentInput = v.strictObject({ ...incident, methods: affectedMethods, action: v.picklist(["suspend", "retire"]), reason: longText });

export const closeIncidentInput = v.strictObject({ ...incident, resolution: longText, outstandingFollowUp: v.optional(longText) });

const incidentIdInput = v.strictObject({ incidentId: uuidText });

/**
 * Common core of the write and read outputs. Adding a field here adds it to all the outputs that
 * spread it, including the report and containment answers.
 */
const written = { incidentId: uuidText, state: incidentStateSchema, version: positiveInteger };

const incidentStateOutput = v.object(written);

const externalReportOutput = v.object({ ...written, reportId: uuidText, createdAt: instant });

/**
 * Besides the new state, containment returns the account's signInGeneration, the methods in masked
 * form and bare notice statuses without destinations.
 */
const containIncidentOutput = v.object({
  ...written,
  signInGeneration: nonNegativeInteger,
  affectedMethods: v.array(maskedMethod),
  notices: v.array(noticeStatusSchema),
});

/**
 * Nullable findings cover a case that has none recorded. Notices expose only a masked destination,
 * and a key not listed here is dropped from the parsed result.
 */
export const getIncidentOutput = v.object({
  ...written,
  accountRef: uuidText,
  methods: v.array(maskedMethod),
  findings: v.nullable(v.string()),
  externalReports: v.array(
    v.object({
      id: uuidText,
      status: externalReportStatus,
      channel: v.string(),
      reference: v.nullable(v.string()),
      note: v.nullable(v.string()),
      createdAt: instant,
    }),
  ),
  events: v.array(v.object({ state: incidentStateSchema, version: positiveInteger, createdAt: instant })),
  notices: v.array(
    v.object({
      channel: v.picklist(["email", "sms", "whatsapp"]),
      destinationKind: v.picklist(["email", "sms", "whatsapp"]),
      maskedDestination: v.string(),
      templateKey: v.string(),
      status: noticeStatusSchema,
    }),
  ),
});

/**
 * The cap validates and does not cut: a list of 51 incidents fails, so the rows must be limited to
 * 50 beforehand and hasMore set for the rest.
 */
export const incidentListOutput = v.strictObject({
  incidents: v.pipe(v.array(v.strictObject({ id: uuidText, state: incidentStateSchema, openedAt: instant, closedAt: v.nullable(instant) })), v.maxLength(50)),
  hasMore: v.boolean(),
});

export const platformIncidentsContract = {
  list: declare({ method: "GET", path: "/platform/incidents", summary: "List minimized incident cases", output: incidentListOutput }),
  open: declare({
    method: "POST",
    path: "/platform/incidents",
    successStatus: 201,
    summary: "Open an operator-entered incident",
    input: openIncidentInput,
    output: incidentStateOutput,
  }),
  recordFindings: declare({
    method: "POST",
    path: "/platform/incidents/{incidentId}/findings",
    summary: "Record incident findings and freeze the affected set",
    input: recordFindingsInput,
    output: incidentStateOutput,
  }),
  get: declare({
    method: "GET",
    path: "/platform/incidents/{incidentId}",
    summary: "Read one incident",
    input: incidentIdInput,
    output: getIncidentOutput,
  }),
  recordExternalReport: declare({
    method: "POST",
    path: "/platform/incidents/{incidentId}/external-reports",
    summary: "Record an external report",
    input: recordExternalReportInput,
    output: externalReportOutput,
  }),
  contain: declare({
    method: "POST",
    path: "/platform/incidents/{incidentId}/containment",
    summary: "Suspend or retire reviewed sign-in methods",
    input: containIncidentInput,
    output: containIncidentOutput,
  }),
  close: declare({
    method: "POST",
    path: "/platform/incidents/{incidentId}/close",
    summary: "Close a contained incident",
    input: closeIncidentInput,
    output: incidentStateOutput,
  }),
};
