import { useRef, useState } from "react";
import { gymApi } from "@/api/gym-api";
import type { ApiClient } from "@/api/staff-api";
import { ambiguousSaveCopy, classifyWriteFailure, withTimeout } from "@/data/saves/write-attempts";
import { readStatus } from "@/features/settings/save-setting";
import { failed, succeeded, useSettingSave } from "@/features/settings/use-setting-save";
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

/** The gym's account at the payment service, read apart from the other panels, and what the owner does with it. */
export function useOnlinePayments(businessId: string, refreshToken: number) {
  const setup = useOnlineQuery(async () => {
    const api = gymApi(businessId);
    const [razorpay, collection] = await Promise.all([api.razorpayConfig.get(), api.paymentCollection.get()]);
    return { ...razorpay, collection };
  }, [businessId, refreshToken]);
  const events = useOnlineQuery(async () => (await gymApi(businessId).razorpayPayments.events()).events, [businessId, refreshToken]);

  const { busy, status, run, say, clear } = useSettingSave();
  const [issuedPath, setIssuedPath] = useState<string | null>(null);
  const [isRemoving, setIsRemoving] = useState(false);

  const accept = ({ config, webhookPath }: ConfigAnswer) => {
    // An address is told once, so it stays in view until another one takes its place; it dies with the credentials.
    setIssuedPath((held) => (config.configured ? (webhookPath ?? held) : null));
    setIsRemoving(false);
    setup.reload();
  };
  const act = (call: (config: ConfigApi) => Promise<ConfigAnswer>, done: string) =>
    run(async () => {
      try {
        accept(await withTimeout(askConfig(businessId, call)));
        return succeeded(done);
      } catch (error) {
        return failed(failureCopy(error));
      }
    });

  return {
    setup,
    events,
    busy,
    status,
    clear,
    issuedPath,
    isRemoving,
    askToRemove: (asking: boolean) => {
      if (asking) clear();
      setIsRemoving(asking);
    },
    credentialsSaved: (message: string, answer: ConfigAnswer) => {
      accept(answer);
      say(succeeded(message));
    },
    recordReceipts: (enabled: boolean) =>
      act((config) => config.setEnabled({ enabled }), enabled ? "Webhook receipt recording enabled." : "Webhook receipt recording disabled."),
    rotateWebhookUrl: () => act((config) => config.rotateWebhookToken(), "New webhook URL created. Update it in Razorpay."),
    removeCredentials: () => act((config) => config.remove(), "Stored Razorpay credentials removed."),
  };
}

export type CredentialsSaveProps = {
  businessId: string;
  /** Whether credentials were stored before. */
  configured: boolean;
  onBusyChange: (busy: boolean) => void;
  onSaved: (message: string, answer: ConfigAnswer) => void;
};

/** The secrets live here and in the form alone: no attempt, no request key, nothing that outlasts the sheet. */
export function useCredentialsSave({ businessId, configured, onBusyChange, onSaved }: CredentialsSaveProps) {
  const { busy, status, run } = useSettingSave(onBusyChange);
  const held = useRef<{ fingerprint: string; body: RazorpaySaveInput } | null>(null);
  const save = (draft: RazorpayCredentialDraft) =>
    run(async () => {
      const fingerprint = credentialFingerprint(draft, configured);
      if (held.current?.fingerprint !== fingerprint) held.current = { fingerprint, body: razorpaySaveInput(draft, configured) };
      const { body } = held.current;
      try {
        const answer = await withTimeout(askConfig(businessId, (config) => config.save(body)));
        held.current = null;
        onSaved(razorpaySavedCopy(configured, answer.webhookPath), answer);
        return null;
      } catch (error) {
        if (classifyWriteFailure(error) === "definite") held.current = null;
        return failed(failureCopy(error));
      }
    });
  return { busy, status, save };
}

/** Fails by its promise also in a build without a server. */
async function askConfig(businessId: string, call: (config: ConfigApi) => Promise<ConfigAnswer>): Promise<ConfigAnswer> {
  return call(gymApi(businessId).razorpayConfig);
}

function failureCopy(error: unknown): string {
  return classifyWriteFailure(error) === "ambiguous" ? ambiguousSaveCopy : razorpayFailureMessage(readStatus(error));
}
