import { readApiOutcome } from "@/data/local/api-outcome";
import { requireStaffApi } from "@/features/front-desk/require-staff-api";
import { useAsync } from "@/ui/use-async";
import { MemberPhotoActions } from "../photos/member-photo-actions";

type MemberPhotoPanelProps = { businessId: string; memberId: string; onChanged: () => void };

/** Not there while nobody can say whether the member has a photo. */
export function MemberPhotoPanel({ businessId, memberId, onChanged }: MemberPhotoPanelProps) {
  const photos = useAsync(() => readApiOutcome(() => requireStaffApi().forBusiness(businessId).memberPhotos.list({ memberId })), [businessId, memberId]);
  if (photos.status !== "ready" || !photos.data.ok) return null;
  const changed = () => {
    photos.reload();
    onChanged();
  };
  return <MemberPhotoActions businessId={businessId} memberId={memberId} hasPhoto={photos.data.data.photos.length > 0} onChanged={changed} />;
}
