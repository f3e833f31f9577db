import { whenRead } from "@/api/saves";
import { announce } from "@/platform/page/announce";

/** To be awaited after a save whose form closes without a word: somebody who sees nothing would not hear that it is done. */
export async function tellSaved(text = "Saved."): Promise<void> {
  await whenRead();
  announce(text);
}
