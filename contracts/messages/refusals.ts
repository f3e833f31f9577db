/** Why the service refuses calls about announcements and drafts; the phone tells them apart by these very words. */
export type MessagesRefusal = "active reception member not found" | "the daily limit of drafts is reached" | `the announcement was ${string} already`;
