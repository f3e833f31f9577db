/** Names for records that are offered side by side: those that would read the same also say what tells them apart. */
export function tellApart<Row>(rows: readonly Row[], nameOf: (row: Row) => string, detailOf: (row: Row) => string | null | undefined): (row: Row) => string {
  const seen = new Set<string>();
  const repeated = new Set<string>();
  for (const name of rows.map(nameOf)) (seen.has(name) ? repeated : seen).add(name);
  return (row) => {
    const name = nameOf(row);
    const detail = repeated.has(name) && detailOf(row);
    return detail ? `${name} · ${detail}` : name;
  };
}
