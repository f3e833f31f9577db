import { type GatewayConfig, gatewayConfigs } from "@/server/records/payments/gateway";
import type { Records } from "@/server/store/records";

export function gatewayConfig(records: Records): GatewayConfig | undefined {
  return records.get(gatewayConfigs, "current");
}

/** What may be told of the gateway's configuration: never a secret, and of the key id its end. */
export function maskedConfig(config: GatewayConfig | undefined) {
  return {
    configured: config !== undefined,
    mode: config?.mode ?? null,
    enabled: config?.enabled ?? false,
    keyIdLast4: config?.keyId.slice(-4) ?? null,
    hasKeySecret: config !== undefined,
    hasWebhookSecret: config !== undefined,
    hasWebhookToken: config !== undefined,
    updatedAt: config?.updatedAt ?? null,
  };
}
