import { useCallback, useEffect, useState } from "react";
import { isFreshPhotoUrl, type MemberPhotoSource, type MemberPhotoUrl, type PhotoUrlLoader } from "./photo-rules";

/** Asks once for each member, loader and refresh key: keep the loader's identity, or each drawing asks again. */
export function useMemberPhoto(
  memberId: string,
  load: PhotoUrlLoader,
  refreshKey?: string | number,
): { source: MemberPhotoSource; markFailed: (url: string) => void } {
  const [photo, setPhoto] = useState<MemberPhotoUrl | null>(null);
  const [failedUrl, setFailedUrl] = useState<string | null>(null);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new refresh key asks for a new address.
  useEffect(() => {
    let wanted = true;
    load(memberId).then(
      (answer) => {
        if (!wanted) return;
        if (!answer) return setPhoto(null);
        if (!isFreshPhotoUrl(answer.expires, Date.now())) return;
        setFailedUrl(null);
        setPhoto(answer);
      },
      () => undefined,
    );
    return () => {
      wanted = false;
    };
  }, [memberId, load, refreshKey]);

  const markFailed = useCallback((url: string) => setFailedUrl(url), []);
  return { source: photo && photo.url !== failedUrl ? { kind: "photo", url: photo.url } : { kind: "initials" }, markFailed };
}
