let frame: HTMLIFrameElement | undefined;

/** Opens the print dialog for a page at a local address, and not for the application around it. */
export async function printPage(address: string, fileName?: string): Promise<void> {
  frame?.remove();
  const shown = document.createElement("iframe");
  frame = shown;
  // Scripts of the page would run with the rights of this one.
  shown.setAttribute("sandbox", "allow-same-origin allow-modals");
  shown.setAttribute("aria-hidden", "true");
  shown.style.cssText = "position:fixed;width:0;height:0;border:0";
  await new Promise((resolve, reject) => {
    shown.onload = resolve;
    shown.onerror = reject;
    shown.src = address;
    document.body.append(shown);
  });
  URL.revokeObjectURL(address);
  const page = shown.contentWindow;
  if (!page) throw new Error("The page to print did not open");
  // Browsers propose the title as the file's name.
  if (fileName) page.document.title = fileName.replace(/\.pdf$/, "");
  page.addEventListener("afterprint", () => shown.remove());
  page.print();
}
