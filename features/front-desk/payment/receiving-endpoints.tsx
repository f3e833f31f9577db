/*
 * Lists a gym's receiving accounts beside the payment form. Loading, failure and success each have
 * their own view, and a failure offers a reload while saying that reporting still works. The panel
 * for a loaded list is separate and takes plain data, so it can be drawn without the request.
 */
import type { ApiClient } from "@/api/staff-api";
import { ActionButton } from "@/ui/blocks/action-button";
import { LoadingBlock } from "@/ui/blocks/loading-block";
import { Panel } from "@/ui/blocks/panel";
import { Row } from "@/ui/blocks/row";
import { Note } from "@/ui/text/note";
import { paymentEndpointKindLabels } from "./payment-report";
import { useReceivingEndpoints } from "./use-payment-desk";

/**
 * One element of the list the API returns, derived from the client so that it follows the
 * contract.
 */
type Endpoint = Awaited<ReturnType<ApiClient["membershipPayments"]["endpoints"]["list"]>>["endpoints"][number];

const TITLE = "Receiving accounts on file";

/** The accounts that a member can pay into, to tell them at the desk. The form works without this list. */
export function ReceivingEndpoints({ businessId }: { businessId: string }) {
  const load = useReceivingEndpoints(businessId);
  if (load.status === "loading") return <LoadingBlock what="receiving accounts" />;
  if (load.status === "ready" && load.data.ok) return <EndpointsPanel endpoints={load.data.data.endpoints} />;
  return (
    <Panel title={TITLE}>
      <Note kind="caption" text="Accounts could not be loaded; the report still saves." />
      <ActionButton label="Try again" variant="quiet" onPress={load.reload} />
    </Panel>
  );
}

/**
 * A kind without a label is shown by its raw value, and an empty list gets a note instead of rows.
 */
export function EndpointsPanel({ endpoints }: { endpoints: readonly Pick<Endpoint, "id" | "kind" | "label">[] }) {
  return (
    <Panel title={TITLE}>
      {endpoints.map(({ id, kind, label }) => (
        <Row key={id} label={paymentEndpointKindLabels[kind] ?? kind} value={label} />
      ))}
      {endpoints.length === 0 ? <Note kind="caption" text="No receiving accounts configured yet." /> : null}
    </Panel>
  );
}
