/*
 * Checks that `printHtml` swallows the code for a dialog closed without printing and passes
 * another failure on.
 */
import { printAsync } from "expo-print";
import { printHtml } from "./print";

jest.mock("expo-print", () => ({ printAsync: jest.fn() }));

test.each([
  { closed: "without printing", code: "ERR_PRINT_INCOMPLETE", fails: false },
  { closed: "by a printer that failed", code: "ERR_PRINTING_JOB_FAILED", fails: true },
])("a print dialog that was closed $closed: a failure? $fails", async ({ code, fails }) => {
  jest.mocked(printAsync).mockRejectedValue(Object.assign(new Error("Printing did not complete"), { code }));
  // Turns the promise into whether it was rejected, so both rows compare one boolean.
  const outcome = printHtml("<p>Report</p>").then(
    () => false,
    () => true,
  );
  expect(await outcome).toBe(fails);
});
