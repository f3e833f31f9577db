/** A right that a kind of offline save needs, by what this phone's copy says of the staff member. */
export type OfflineRight = {
  of: "checkIn" | "retrospective" | "checkOut" | "reportPending";
  /** Held at one branch it counts at all of them. */
  atAnyBranch?: boolean;
  denied: string;
  /** Where the right is held, but not at the save's branch. */
  deniedAtBranch?: string;
};
