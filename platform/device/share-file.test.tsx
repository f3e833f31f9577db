/*
 * Checks how long a shared file lives. The original goes as soon as it is discarded, while the
 * copy under the dialog's title stays for ten minutes after the last share; simulated timers make
 * them pass at once.
 */
import { File, Paths } from "expo-file-system";
import { shareAsync } from "expo-sharing";
import { discardSharedFile, sweepSharedFiles } from "@/platform/storage/shared-files";
import { shareFile, writeCacheFile } from "./share-file";

jest.mock("expo-sharing", () => ({ shareAsync: jest.fn(async () => undefined) }));

const received = () => new File(jest.mocked(shareAsync).mock.lastCall![0]);

test("whoever receives a file can still read it when it was deleted here, for a while", async () => {
  jest.useFakeTimers();
  const share = async () => {
    const uri = await writeCacheFile("tovrek-report.csv", "Asha Verma");
    await shareFile(uri, { mimeType: "text/csv", dialogTitle: "report.csv" });
    discardSharedFile(uri);
    sweepSharedFiles();
  };
  await share();
  expect([received().name, await received().text()]).toEqual(["report.csv", "Asha Verma"]);
  expect(new File(Paths.cache, "tovrek-report.csv").exists).toBe(false);

  jest.advanceTimersByTime(9 * 60_000);
  // Sharing again clears the first timer, so the copy still exists 18 minutes after the first
  // share and goes 10 minutes after the second.
  await share();
  jest.advanceTimersByTime(9 * 60_000);
  expect(received().exists).toBe(true);
  jest.advanceTimersByTime(60_000);
  expect(received().exists).toBe(false);
  jest.useRealTimers();
});
