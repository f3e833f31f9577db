import { gymApi } from "@/api/gym-api";
import { isDefinitiveNoPhoto, type MemberPhotoUrl } from "./photo-rules";

/** Asks the gym's server where a member's photo can be read now. */
export async function loadPhotoUrl(businessId: string, memberId: string): Promise<MemberPhotoUrl | null> {
  try {
    const { url, expires } = await gymApi(businessId).memberPhotos.getPhotoUrl({ memberId });
    return { url, expires };
  } catch (failure) {
    if (isDefinitiveNoPhoto(failure)) return null;
    throw failure;
  }
}
