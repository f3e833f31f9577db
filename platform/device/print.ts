import * as Print from "expo-print";

/** Opens the system's print dialog for an HTML page. */
export function printHtml(html: string): Promise<void> {
  return Print.printAsync({ html });
}

/** Turns an HTML page into a PDF file and gives its address; whoever shared it deletes it. */
export async function printToPdf(html: string): Promise<string> {
  return (await Print.printToFileAsync({ html })).uri;
}
