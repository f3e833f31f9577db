import { useRef, useState } from "react";
import { gymApi } from "@/api/gym-api";
import { readFailure } from "@/api/read-failure";
import type { ApiClient } from "@/api/staff-api";
import { isUnclear, type SaveEnding, type SaveOutcome, sendUnkeyed } from "@/data/saves/send-attempt";
import { useToldSave } from "@/data/saves/use-told-save";
import { ambiguousSaveCopy } from "@/data/saves/write-attempts";
import { useOnlineQuery } from "@/ui/loading/online-query";
import {
  credentialFingerprint,
  type RazorpayCredentialDraft,
  type RazorpaySaveInput,
  razorpayFailureMessage,
  razorpaySavedCopy,
  razorpaySaveInput,
} from "./razorpay-rules";

type ConfigApi = ApiClient["razorpayConfig"];
type ConfigAnswer = Awaited<ReturnType<ConfigApi["get"]>>;
type RazorpayConfig = ConfigAnswer["config"];

/** The gym's account at the payment service, read apart from the other panels, and what the owner does with it. */
export function useOnlinePayments(businessId: string) {
  const setup = useOnlineQuery(() => gymApi(businessId).razorpayConfig.get(), [businessId]);
  const events = useOnlineQuery(async () => (await gymApi(businessId).razorpayPayments.events()).events, [businessId]);

  const { busy, status, run, say, clear } = useToldSave({ title: "Online payments", facts: setup.data?.config ?? null });
  const [issuedPath, setIssuedPath] = useState<string | null>(null);
  const [isRemoving, setIsRemoving] = useState(false);

  /** What an answer says of the account. An address is told once, so it stays in view until another one takes its place; it dies with the credentials. */
  const takeOver = (answer: ConfigAnswer) => {
    setup.amend(() => ({ ...answer, webhookPath: null }));
    setIssuedPath((held) => answer.webhookPath ?? held);
  };

  const act = (subject: string, call: ConfigCall, ending: Pick<ConfigEnding, "saved" | "unclear" | "isThere">) =>
    run(() => sendConfig(businessId, call, { ...ending, amend: takeOver }), { subject });
  /** Nobody can tell then whether the address in view still counts. */
  const unclear = () => {
    setIssuedPath(null);
    return ambiguousSaveCopy;
  };

  return {
    setup,
    events,
    busy,
    status,
    say,
    clear,
    issuedPath,
    takeOver,
    isRemoving,
    askToRemove: (asking: boolean) => {
      if (asking) clear();
      setIsRemoving(asking);
    },
    recordReceipts: (enabled: boolean) =>
      act("receipts", (config) => config.setEnabled({ enabled }), {
        saved: () => (enabled ? "Webhook receipt recording enabled." : "Webhook receipt recording disabled."),
        isThere: (newest) => newest.enabled === enabled,
      }),
    rotateWebhookUrl: () =>
      act("address", (config) => config.rotateWebhookToken(), {
        saved: () => "New webhook URL created. Update it in Razorpay.",
        unclear,
        // Only its answer tells the address.
        isThere: () => false,
      }),
    removeCredentials: () =>
      act("credentials", (config) => config.remove(), {
        saved: () => {
          setIssuedPath(null);
          setIsRemoving(false);
          return "Stored Razorpay credentials removed.";
        },
        unclear,
        isThere: (newest) => !newest.configured,
      }),
  };
}

export type CredentialsSaveProps = {
  businessId: string;
  /** As read last. */
  config: RazorpayConfig;
  onBusyChange: (busy: boolean) => void;
  /** Takes what the answer says of the account. */
  onAnswer: (answer: ConfigAnswer) => void;
  onSaved: (message: string) => void;
};

/** The secrets live here and in the form alone: no attempt, no request key, nothing that outlasts the sheet. */
export function useCredentialsSave({ businessId, config, onBusyChange, onAnswer, onSaved }: CredentialsSaveProps, draft: RazorpayCredentialDraft) {
  const { busy, status, run } = useToldSave({ title: "Razorpay credentials", facts: config, draft, onBusyChange, onSaved });
  const held = useRef<{ fingerprint: string; body: RazorpaySaveInput } | null>(null);
  const save = () =>
    run(async () => {
      const { configured, keyIdLast4 } = config;
      const fingerprint = credentialFingerprint(draft, configured);
      if (held.current?.fingerprint !== fingerprint) held.current = { fingerprint, body: razorpaySaveInput(draft, configured) };
      const { body } = held.current;
      const lastFour = body.keyId?.slice(-4);
      const outcome = await sendConfig(businessId, (api) => api.save(body), {
        saved: (answer) => razorpaySavedCopy(configured, answer?.webhookPath ?? null),
        amend: onAnswer,
        // Secrets are never shown: only another key id tells that they have arrived.
        isThere: (newest) => lastFour !== undefined && lastFour !== keyIdLast4 && lastFour === newest.keyIdLast4,
      });
      if (!isUnclear(outcome)) held.current = null;
      return outcome;
    });
  return { busy, status, save };
}

type ConfigCall = (config: ConfigApi) => Promise<ConfigAnswer>;
type ConfigEnding = Omit<SaveEnding<ConfigAnswer, RazorpayConfig>, "refused">;

function sendConfig(businessId: string, call: ConfigCall, ending: ConfigEnding): Promise<SaveOutcome<RazorpayConfig>> {
  return sendUnkeyed(async () => call(gymApi(businessId).razorpayConfig), {
    ...ending,
    refused: (error) => razorpayFailureMessage(readFailure(error).kind),
  });
}
