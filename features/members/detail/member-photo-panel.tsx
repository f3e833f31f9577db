/*
 * Asks the server for the member's photos and, once it has answered, shows the photo actions.
 */
import { readApiOutcome } from "@/api/api-outcome";
import { gymApi } from "@/api/gym-api";
import { MemberPhotoActions } from "@/features/members/photos/member-photo-actions";
import { useAsync } from "@/ui/loading/use-async";

type MemberPhotoPanelProps = { businessId: string; memberId: string; onChanged: () => void };

/** Not there while nobody can say whether the member has a photo. */
export function MemberPhotoPanel({ businessId, memberId, onChanged }: MemberPhotoPanelProps) {
  const photos = useAsync(() => readApiOutcome(() => gymApi(businessId).memberPhotos.list({ memberId })), [businessId, memberId]);
  // A failed read hides the actions too, because `hasPhoto` would be a guess.
  if (photos.status !== "ready" || !photos.data.ok) return null;
  // The list is read again so that `hasPhoto` follows the change; then the parent is told.
  const changed = () => {
    photos.reload();
    onChanged();
  };
  return <MemberPhotoActions businessId={businessId} memberId={memberId} hasPhoto={photos.data.data.photos.length > 0} onChanged={changed} />;
}
