import { useCallback, useEffect, useState } from "react";
import { forgetPhotoUrl, loadPhotoUrl } from "./load-photo-url";
import { isFreshPhotoUrl, type MemberPhotoSource, type MemberPhotoUrl, type PhotoOwner } from "./photo-rules";

/** Looks for the member's photo, and again with each new refresh key, or once the member has another one. */
export function useMemberPhoto(
  { businessId, memberId, photoIds }: PhotoOwner & { photoIds?: string },
  refreshKey?: string | number,
): { source: MemberPhotoSource; markFailed: (url: string) => void } {
  const [known, setKnown] = useState<{ memberId: string; photoIds?: string; photo: MemberPhotoUrl } | null>(null);
  // Lists use their rows again for other members, who must never show this one's face.
  const photo = known?.memberId === memberId ? known.photo : null;
  const [failedUrl, setFailedUrl] = useState<string | null>(null);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new refresh key asks for a new address.
  useEffect(() => {
    let wanted = true;
    // The replaced one may have been somebody else's, and the new one's address may be long in coming.
    if (photoIds !== undefined) setKnown((held) => (held?.photoIds === undefined || held.photoIds === photoIds ? held : null));
    loadPhotoUrl({ businessId, memberId, photoIds }, () => wanted).then(
      (answer) => {
        if (!wanted) return;
        if (!answer) return setKnown(null);
        if (!isFreshPhotoUrl(answer.expires, Date.now())) return;
        setFailedUrl(null);
        setKnown({ memberId, photoIds, photo: answer });
      },
      () => undefined,
    );
    return () => {
      wanted = false;
    };
  }, [businessId, memberId, photoIds, refreshKey]);

  const markFailed = useCallback(
    (url: string) => {
      setFailedUrl(url);
      forgetPhotoUrl({ businessId, memberId });
    },
    [businessId, memberId],
  );
  return { source: photo && photo.url !== failedUrl ? { kind: "photo", url: photo.url } : { kind: "initials" }, markFailed };
}
