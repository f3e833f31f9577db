/**
 * Builds file names for exports from report dates or a member number, which becomes a lowercase
 * hyphenated slug, or "pass" when nothing is left.
 */
export function reportCsvFileName(from: string, to: string): string {
  return `tovrek-finance-report-${from}_${to}.csv`;
}

export function reportPdfFileName(from: string, to: string): string {
  return `finance-report-${from}-${to}.pdf`;
}

export function memberPassPdfFileName(memberNumber: string | null | undefined): string {
  const slug = (memberNumber ?? "")
    .trim()
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, "-");
  return `tovrek-member-pass-${slug || "pass"}.pdf`;
}
