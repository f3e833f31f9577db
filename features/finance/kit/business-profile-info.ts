import { useOnlineQuery } from "@/ui/loading/online-query";
import { requireBusinessApi } from "./business-api";

/** Rupees and no zone until the profile is read. */
export type BusinessProfileInfo = { currency: string; timezone: string | null };

export function useBusinessProfileInfo(businessId: string): BusinessProfileInfo {
  const { data } = useOnlineQuery(() => requireBusinessApi(businessId).businessProfile.get(), [businessId]);
  return profileInfoOf(data);
}

export function useBusinessCurrency(businessId: string): string {
  return useBusinessProfileInfo(businessId).currency;
}

function profileInfoOf(profile: { currency?: string | null; timezone?: string | null } | null): BusinessProfileInfo {
  const currency = profile?.currency ?? "";
  return { currency: /^[A-Z]{3}$/.test(currency) ? currency : "INR", timezone: profile?.timezone ?? null };
}
