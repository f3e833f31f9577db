import * as Print from "expo-print";

/** Opens the system's print dialog for an HTML page. Whoever closes it without printing has had no failure, although iOS calls it one. */
export async function printHtml(html: string): Promise<void> {
  await Print.printAsync({ html }).catch((failure) => {
    if (failure?.code !== "ERR_PRINT_INCOMPLETE") throw failure;
  });
}

/** Turns an HTML page into a PDF file and gives its address; whoever shared it deletes it. */
export async function printToPdf(html: string): Promise<string> {
  return (await Print.printToFileAsync({ html })).uri;
}
