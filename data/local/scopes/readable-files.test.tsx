/*
 * Shares a document through the app's own file code, with only `expo-sharing` replaced, and checks
 * which copies the start-up sweep and the clearing of the photo cache leave behind.
 */
import { shareFile, writeCacheFile } from "@/platform/device/share-file";
import { listCacheFiles } from "@/platform/storage/cache-files";
import { HANDED_ON } from "@/platform/storage/shared-files";
import { clearMemberPhotoCache } from "./photo-cache";
import { discardFilesOfLastRun } from "./readable-files";

jest.mock("expo-sharing", () => ({ shareAsync: async () => undefined }));
beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

const share = async () => shareFile(await writeCacheFile("tovrek-report.csv", "Asha Verma"), { mimeType: "text/csv", dialogTitle: "report.csv" });
const left = () => [...listCacheFiles(), ...listCacheFiles(HANDED_ON)].map(({ name }) => name);

test("a document whose share ended with the application goes at the next start, one under way only with a sign-out", async () => {
  await share();
  discardFilesOfLastRun();
  expect(left()).toEqual([]);

  await share();
  // The first call used up this run's only look, so the written file and the copy named after the
  // dialog title both stay.
  discardFilesOfLastRun();
  expect(left()).toEqual(["tovrek-report.csv", "report.csv"]);
  await clearMemberPhotoCache();
  expect(left()).toEqual([]);
});
