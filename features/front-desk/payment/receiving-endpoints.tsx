import type { ApiClient } from "@/auth/staff-api";
import { paymentEndpointKindLabels } from "@/data/live/payment-report";
import { ActionButton } from "@/ui/action-button";
import { LoadingBlock } from "@/ui/loading-block";
import { Panel } from "@/ui/panel";
import { Row } from "@/ui/row";
import { sharedStyles } from "@/ui/shared-styles";
import { ThemedText } from "@/ui/themed-text";
import { useAsync } from "@/ui/use-async";
import { requireStaffApi } from "../require-staff-api";
import { readOutcome } from "./read-outcome";

type Endpoint = Awaited<ReturnType<ApiClient["membershipPayments"]["endpoints"]["list"]>>["endpoints"][number];

const TITLE = "Receiving accounts on file";

/** The accounts that a member can pay into, to tell them at the desk. The form works without this list. */
export function ReceivingEndpoints({ businessId }: { businessId: string }) {
  const load = useAsync(() => readOutcome(() => requireStaffApi().forBusiness(businessId).membershipPayments.endpoints.list()), [businessId]);
  if (load.status === "loading") return <LoadingBlock what="receiving accounts" />;
  if (load.status === "ready" && load.data.ok) return <EndpointsPanel endpoints={load.data.data.endpoints} />;
  return (
    <Panel title={TITLE}>
      <ThemedText tone="muted" style={sharedStyles.note}>
        Accounts could not be loaded; the report still saves.
      </ThemedText>
      <ActionButton label="Try again" variant="quiet" onPress={load.reload} />
    </Panel>
  );
}

export function EndpointsPanel({ endpoints }: { endpoints: readonly Pick<Endpoint, "id" | "kind" | "label">[] }) {
  return (
    <Panel title={TITLE}>
      {endpoints.map(({ id, kind, label }) => (
        <Row key={id} label={paymentEndpointKindLabels[kind] ?? kind} value={label} />
      ))}
      {endpoints.length === 0 ? (
        <ThemedText tone="muted" style={sharedStyles.note}>
          No receiving accounts configured yet.
        </ThemedText>
      ) : null}
    </Panel>
  );
}
