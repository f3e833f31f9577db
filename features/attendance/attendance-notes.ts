/**
 * Fixed sentences about attendance, kept as plain strings without logic.
 */
export const branchWarningStaffCopy = "Outside this membership plan's branch coverage. Check-in is allowed and recorded.";

/**
 * The 12 hours are typed out here, while isStillInside counts by openVisitMaxAgeMs in the
 * attendance rules; changing that limit leaves this sentence wrong until it is changed too.
 */
export const stillInsideNote =
  "Still inside counts open arrivals from this business day younger than 12 hours. An offline check-in stored much later keeps its real tap time, so an old open row is not counted as someone in the building.";

export const offlineProvenanceNote = "An offline arrival keeps the real tap time; the chip states how much later the server stored it.";

export const liveUpdatesNote = "Today's arrivals update every 15 seconds while this screen is open.";

export const historicalDateNote = "Historical date. Automatic updates are off.";

export const pausedNote = "Automatic updates paused. Use Refresh arrivals when needed.";

export const averageStayNote = "Average stay uses checked-out arrivals only; an open visit has no duration.";
