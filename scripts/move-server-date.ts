import { moveDate } from "./move-date";

/** Loaded before the local server: whoever started it says by how much its clock is moved. */
process.on("message", (byMs: number) => {
  moveDate(byMs);
  process.send!(byMs);
});
