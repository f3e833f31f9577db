import type { InferOutput } from "valibot";
import type { razorpayPaymentCaptureRow } from "@/contracts/payments/razorpay";
import { recordKind, sharedRecordKind } from "@/server/store/record-kind";

/**
 * The gym's account at the online payment gateway. This server never calls the gateway, so of the secrets it keeps
 * only hashes: they prove that a secret was given and can't be read back.
 */
export type GatewayConfig = {
  id: "current";
  mode: "test" | "live";
  keyId: string;
  keySecretHash: string;
  webhookSecretHash: string;
  webhookTokenHash: string;
  /** Whether receipts of the gateway are recorded. */
  enabled: boolean;
  updatedAt: string;
};

/** Which gym uses a key id (the record's id); no two gyms share one. */
type GatewayKeyOwner = { id: string; gymId: string };

/** Money of the gateway's test mode is no money and settles nothing. */
export type GatewayCapture = Omit<InferOutput<typeof razorpayPaymentCaptureRow>, "allocated">;

type GatewayEvent = { id: string; providerEventId: string; eventType: string; receivedAt: string; captureId: string | null };

export const gatewayConfigs = recordKind<GatewayConfig>("gatewayConfigs");
export const gatewayKeyOwners = sharedRecordKind<GatewayKeyOwner>("gatewayKeyOwners");
export const gatewayCaptures = recordKind<GatewayCapture>("gatewayCaptures");
export const gatewayEvents = recordKind<GatewayEvent>("gatewayEvents");
