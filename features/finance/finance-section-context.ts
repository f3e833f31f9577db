import type { FinanceGrant } from "@/features/finance/kit/finance-capabilities";
import type { OnlineTabContext } from "@/features/shell/online-tab-shell";

/** What the hub hands every section. Made anew on each drawing: use its fields, never its identity. */
export type FinanceSectionContext = OnlineTabContext & {
  /** The caller's own active finance grants; the owner needs none. */
  grants: readonly FinanceGrant[];
};
