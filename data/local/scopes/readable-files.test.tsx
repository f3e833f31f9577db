import { writeCacheFile } from "@/platform/device/share-file";
import { listCacheFiles } from "@/platform/storage/cache-files";
import { clearMemberPhotoCache } from "./photo-cache";
import { discardFilesOfLastRun } from "./readable-files";

const share = () => writeCacheFile("tovrek-report.csv", "Asha Verma");
const left = () => listCacheFiles().map(({ name }) => name);

test("a document whose share ended with the application goes at the next start, one under way only with a sign-out", async () => {
  await share();
  discardFilesOfLastRun();
  expect(left()).toEqual([]);

  await share();
  discardFilesOfLastRun();
  expect(left()).toEqual(["tovrek-report.csv"]);
  await clearMemberPhotoCache();
  expect(left()).toEqual([]);
});
