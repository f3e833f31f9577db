/*
 * Lets a caller into the finance sections according to role and grants, and shows one section at a
 * time. The grants query feeds the access strip, which can ask for a recheck, and the panel, which
 * draws the rail and the section once the grants are there and allow it. The open section is kept
 * here, so both the rail and a section itself can change it.
 */
import { useEffect, useState } from "react";
import { hasConnection } from "@/api/has-connection";
import { staffApi } from "@/api/staff-api";
import { FinanceAccessStrip } from "@/features/finance/access/finance-access-strip";
import { ActionFeedback } from "@/features/finance/kit/attempt/action-feedback";
import { QueryPanel } from "@/features/finance/kit/records/query-panel";
import { canSeeFinanceMoney } from "@/features/frame/role-rights";
import type { OnlineTabContext } from "@/features/shell/online-tab-shell";
import { Panel } from "@/ui/blocks/panel";
import { NoAccessState } from "@/ui/blocks/state-panels";
import { useOnReturn } from "@/ui/loading/focus-reload";
import { useScreenRefreshSlot } from "@/ui/loading/screen-refresh";
import { Note } from "@/ui/text/note";
import { FinanceSectionRail } from "./finance-section-rail";
import { FINANCE_SECTIONS, FinanceSection, type FinanceSectionId, isFinanceSection, loadFinanceSection } from "./finance-sections";
import { useFinanceAccess } from "./use-finance-access";

type FinanceHubProps = OnlineTabContext & {
  /** Only "payments" has an effect, and only on a hub that opens. */
  initialSection?: string;
  /**
   * Reaches only the payments section, as the record selected at first; the other sections are not
   * given it.
   */
  initialReportId?: string;
};

/** The rail of finance sections with one of them open, for everybody who holds any right over the gym's money. */
export function FinanceHub({ initialSection, initialReportId, ...gym }: FinanceHubProps) {
  const { businessId, role } = gym;
  const { grants, rechecking, recheck } = useFinanceAccess(businessId);
  const [active, setActive] = useState<FinanceSectionId>(initialSection === "payments" ? "payments" : "overview");
  // The rights are read again unseen. Only a phone without a network says so, and at once.
  useOnReturn(async () => {
    if (!(await hasConnection())) grants.reload();
  });
  useScreenRefreshSlot(grants);
  // Runs on the first drawing and on each change of section, without waiting for the grants.
  // `void` makes the effect return nothing, since React would take a returned promise for a
  // cleanup function.
  useEffect(() => void loadFinanceSection(active), [active]);

  // Has to stay below the hooks, which must run in the same order on every drawing.
  if (!staffApi) return <ActionFeedback tone="error" message={WITHOUT_SERVER} />;
  // Sections pass plain text, so an unknown id is dropped here and the open section stays.
  // Otherwise it would reach a switch that has no case for it.
  const openSection = (id: string) => {
    if (isFinanceSection(id)) setActive(id);
  };
  // During a recheck everybody but the owner has the panel taken out of the tree, so whatever the
  // open section held in its own state is lost. `active` survives because it belongs to the hub,
  // and the same section opens again afterwards.
  return (
    <>
      <FinanceAccessStrip role={role} refreshing={grants.refreshing} notice={noticeOf(grants.status)} onRefresh={recheck} />
      {rechecking && role !== "owner" ? (
        <Panel title="Checking finance access">
          <Note text="Totals stay hidden until the new answer arrives." />
        </Panel>
      ) : (
        <QueryPanel query={grants} what="your finance access" section="Finance">
          {(held) =>
            canSeeFinanceMoney(role, held.grants) ? (
              <>
                <FinanceSectionRail active={active} onSelect={setActive} sections={FINANCE_SECTIONS} />
                <FinanceSection id={active} context={{ ...gym, grants: held.grants }} initialReportId={initialReportId} onOpenSection={openSection} />
              </>
            ) : (
              <NoAccessState section="Finance" />
            )
          }
        </QueryPanel>
      )}
    </>
  );
}

/** Said once for all sections, in a build that names no server. */
const WITHOUT_SERVER = "Finance needs the staff sign-in to be active. Sign in again — nothing was sent.";

/**
 * Only a failed read and a missing network have words; every other status gives null, for no
 * notice.
 */
function noticeOf(status: string): string | null {
  if (status === "server") return "Finance access could not be read.";
  return status === "offline" ? "Needs internet to read finance access." : null;
}
