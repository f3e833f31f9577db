/*
 * Lists the finance grants of a business as rows to read, or says that there are none. The hook
 * fetches and words the rows, QueryPanel passes them on once they are there, and the info text
 * sends the reader to Team for changes.
 */
import type { FinanceSectionContext } from "@/features/finance/finance-section-context";
import { PanelRows } from "@/features/finance/kit/records/list-card";
import { QueryPanel } from "@/features/finance/kit/records/query-panel";
import { RecordRow } from "@/features/finance/kit/records/record-row";
import { Panel } from "@/ui/blocks/panel";
import { Note } from "@/ui/text/note";
import { useFinanceHolders } from "./use-finance-holders";

/** Who may act on money, for the owner to read; the server refuses everybody else. */
export function AccessScreen({ context: { businessId } }: { context: FinanceSectionContext }) {
  // Revoked grants are already left out of this list, so a business that has only those gets the
  // empty panel.
  const holders = useFinanceHolders(businessId);
  return (
    <QueryPanel query={holders} what="finance access" section="Finance">
      {(grants) =>
        grants.length === 0 ? (
          <Panel title="No grants">
            <Note text="Only the owner can act on money right now." />
          </Panel>
        ) : (
          <Panel title="Who holds finance access" info={INFO}>
            <PanelRows>
              {grants.map(({ id, title, meta }) => (
                <RecordRow key={id} title={title} meta={meta} />
              ))}
            </PanelRows>
          </Panel>
        )
      }
    </QueryPanel>
  );
}

/**
 * Declared below the component, which is fine because it is read only when the screen renders.
 */
const INFO = [
  "Granting and revoking finance access happens under Team.",
  "Each row names the staff member, their role and the scope the grant covers.",
] as const;
