import { OnlineTabShell } from "@/features/shell/online-tab-shell";
import { FinanceHub } from "./finance-hub";

type FinanceTabScreenProps = {
  /** The link's own texts; a repeated one comes as a list and counts as none. */
  section?: string | string[];
  reportId?: string | string[];
};

export function FinanceTabScreen({ section, reportId }: FinanceTabScreenProps) {
  return (
    <OnlineTabShell kind="list" title="Finance" intro="Reported payments, confirmed money and open obligations.">
      {(gym) => <FinanceHub {...gym} initialSection={textOf(section)} initialReportId={textOf(reportId)} />}
    </OnlineTabShell>
  );
}

const textOf = (parameter: string | string[] | undefined) => (typeof parameter === "string" ? parameter : undefined);
