import { printPage } from "./print-frame";

export async function printHtml(html: string): Promise<void> {
  await printPage(await printToPdf(html));
}

/** A page cannot make a PDF file itself: this is the page that `shareFile` then prints. */
export async function printToPdf(html: string): Promise<string> {
  return URL.createObjectURL(new Blob([html], { type: "text/html;charset=utf-8" }));
}
