import type { InferOutput } from "valibot";
import type { photoOutput } from "@/contracts/members/member-photos";
import { recordKind } from "@/server/store/record-kind";

/** The one photo of a member. Its bytes are the file with the photo's id, and go when the consent is withdrawn. */
export type MemberPhoto = InferOutput<typeof photoOutput> & { memberId: string };

/** The member's agreement to a photo on the record (the id is that of the member). */
type PhotoConsent = { id: string; recordedByAccountId: string; recordedAt: string; withdrawnAt: string | null };

export const memberPhotos = recordKind<MemberPhoto>("memberPhotos", { indexes: ["memberId"] });
export const photoConsents = recordKind<PhotoConsent>("photoConsents");
