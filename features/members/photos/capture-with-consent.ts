type CaptureSteps = {
  /** The photo as base64, or null when nothing was picked. */
  pick: () => Promise<string | null>;
  confirm: () => Promise<boolean>;
  recordConsent: () => Promise<unknown>;
  upload: (photo: string) => Promise<unknown>;
};

/** The member's consent is on record before the photo leaves the phone. */
export async function captureMemberPhotoWithConsent({ pick, confirm, recordConsent, upload }: CaptureSteps): Promise<"cancelled" | "declined" | "saved"> {
  const photo = await pick();
  if (!photo) return "cancelled";
  if (!(await confirm())) return "declined";
  await recordConsent();
  await upload(photo);
  return "saved";
}
