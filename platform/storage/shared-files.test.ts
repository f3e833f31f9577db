/*
 * Runs the sweep and the single discard on listed names instead of real files, and records what
 * they delete.
 */
import { deleteFile, listCacheFiles } from "./cache-files";
import { discardSharedFile, sweepSharedFiles } from "./shared-files";

jest.mock("./cache-files", () => ({ deleteFile: jest.fn(), listCacheFiles: jest.fn() }));

/**
 * "report.PDF" stays because the ending is compared case by case.
 */
const FILES: Record<string, string[]> = { Print: ["a.pdf", "report.PDF", "notes.txt", "b.pdf"], cache: ["tovrek-report.csv", "photo.jpg"] };

let deleted: string[];

beforeEach(() => {
  deleted = [];
  jest.mocked(listCacheFiles).mockImplementation((folder = "cache") => FILES[folder]!.map((name) => ({ name, uri: `${folder}/${name}` })));
  // The reset also clears the count of calls, on which the last test relies.
  jest
    .mocked(deleteFile)
    .mockReset()
    .mockImplementation((uri) => void deleted.push(uri));
});

test("a sweep takes printed PDFs and our own reports, nothing else", () => {
  sweepSharedFiles();
  expect(deleted).toEqual(["Print/a.pdf", "Print/b.pdf", "cache/tovrek-report.csv"]);
});

test("the first file that cannot be deleted ends the sweep, and nobody hears of it", () => {
  jest.mocked(deleteFile).mockImplementation(() => {
    throw new Error("in use");
  });
  sweepSharedFiles();
  discardSharedFile("Print/a.pdf");
  // One call is the sweep's, which stops at "Print/a.pdf"; the other is the discard's.
  expect(deleteFile).toHaveBeenCalledTimes(2);
});
