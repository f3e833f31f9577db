import * as Print from "expo-print";

/** The phone's text size is for reading on it: on Android it would push a report's columns off the paper. */
const onPaper = (html: string) => ({ html, textZoom: 100 });

/** Opens the system's print dialog for an HTML page. Whoever closes it without printing has had no failure, although iOS calls it one. */
export async function printHtml(html: string): Promise<void> {
  await Print.printAsync(onPaper(html)).catch((failure) => {
    if (failure?.code !== "ERR_PRINT_INCOMPLETE") throw failure;
  });
}

/** Turns an HTML page into a PDF file and gives its address; whoever shared it deletes it. */
export async function printToPdf(html: string): Promise<string> {
  return (await Print.printToFileAsync(onPaper(html))).uri;
}
