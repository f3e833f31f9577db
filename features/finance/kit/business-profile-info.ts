import { getStaffSessionEpoch } from "@/api/session-epoch";
import { answeredSoon } from "@/platform/network/silent-connection";
import { useOnlineQuery } from "@/ui/loading/online-query";
import { gymTimeZone } from "@/ui/text/gym-time-zone";
import { requireBusinessApi } from "./business-api";

/** Rupees, and the zone that is known already, where the profile cannot be read. */
export type BusinessProfileInfo = { currency: string; timezone: string | null };

/** What this session has read last stands until the answer: the figures of a gym would else change at every opening. */
export function useBusinessProfileInfo(businessId: string): BusinessProfileInfo {
  const { data } = useOnlineQuery(() => readProfileInfo(businessId), [businessId]);
  return data ?? knownProfileInfo(businessId) ?? profileInfoOf({});
}

export function useBusinessCurrency(businessId: string): string {
  return useBusinessProfileInfo(businessId).currency;
}

/** Ends once the sections can begin with the gym's own currency and day, or when that takes too long; never fails. */
export async function expectProfileInfo(businessId: string): Promise<void> {
  if (knownProfileInfo(businessId)) return;
  await answeredSoon(readProfileInfo(businessId), async () => true).catch(() => undefined);
}

let last: { epoch: number; businessId: string; info: BusinessProfileInfo } | null = null;

function knownProfileInfo(businessId: string): BusinessProfileInfo | null {
  return last?.epoch === getStaffSessionEpoch() && last.businessId === businessId ? last.info : null;
}

async function readProfileInfo(businessId: string): Promise<BusinessProfileInfo> {
  const epoch = getStaffSessionEpoch();
  const info = profileInfoOf(await requireBusinessApi(businessId).businessProfile.get());
  last = { epoch, businessId, info };
  return info;
}

function profileInfoOf({ currency, timezone }: { currency?: string | null; timezone?: string | null }): BusinessProfileInfo {
  return { currency: currency && /^[A-Z]{3}$/.test(currency) ? currency : "INR", timezone: timezone ?? gymTimeZone() ?? null };
}
