/*
 * Declares the routes for a member's photo, first for the gym's side and then under "/me" for the
 * member. An upload sends the image as Base64 text inside the request, and the picture is later
 * fetched through a URL that comes with an expiry time. The upload route has a refusal of its own
 * for a member who has not agreed, so consent has to be recorded first.
 */
import * as v from "valibot";
import { declare } from "@/contracts/fields/declare";
import { integer, nonEmptyText, text, uuidText } from "@/contracts/fields/fields";

/** The Base64 length of a file of 2 MiB. */
const PHOTO_BASE64_MAX_LENGTH = 2_796_204;

/**
 * Used for both the upload and the answer, so a type added here widens the two at once.
 */
const contentType = v.picklist(["image/jpeg", "image/png", "image/webp"]);

export const photoMemberInput = v.object({ memberId: uuidText });

/**
 * The limit counts Base64 characters, not bytes: 2,097,152 bytes make 699,051 groups of up to
 * three, at four characters each, which gives 2,796,204.
 */
export const photoUploadInput = v.object({ ...photoMemberInput.entries, contentType, base64: text(1, PHOTO_BASE64_MAX_LENGTH) });

export const photoOutput = v.object({ id: uuidText, contentType, bytes: integer, createdAt: v.string() });

export const photoListOutput = v.object({ photos: v.array(photoOutput) });

export const photoUploadOutput = v.object({ photo: photoOutput });

/**
 * JavaScript dates count milliseconds, so multiply expires by 1000 before comparing it with
 * Date.now().
 */
export const photoUrlOutput = v.object({
  url: v.pipe(v.string(), v.url()),
  /** In whole seconds since the Unix epoch. */
  expires: integer,
});

/**
 * There is no false form of this answer; a failure has to arrive as a refusal.
 */
export const photoOkOutput = v.object({ ok: v.literal(true) });

/**
 * The availability value picks the branch. Both are strict, so an unavailable gym that still
 * carries a memberId is refused.
 */
export const photoTargetOutput = v.variant("availability", [
  v.strictObject({ gymName: nonEmptyText, availability: v.literal("available"), memberId: uuidText }),
  v.strictObject({ gymName: nonEmptyText, availability: v.literal("unavailable") }),
]);

export const photoTargetsOutput = v.strictObject({ targets: v.pipe(v.array(photoTargetOutput), v.maxLength(100)) });

/** Consent comes before the upload, and its withdrawal before the delete. */
export const memberPhotosContract = {
  recordConsent: declare({
    method: "POST",
    changesNothingShown: true,
    path: "/members/{memberId}/photos/consent",
    input: photoMemberInput,
    output: photoOkOutput,
    refuses: ["member not found"],
  }),
  withdraw: declare({
    method: "POST",
    path: "/members/{memberId}/photos/withdraw",
    input: photoMemberInput,
    output: photoOkOutput,
    refuses: ["member not found"],
  }),
  upload: declare({
    method: "POST",
    path: "/members/{memberId}/photos",
    input: photoUploadInput,
    output: photoUploadOutput,
    refuses: ["member not found", "the member has not agreed to a photo", "the photo could not be read"],
  }),
  delete: declare({ method: "DELETE", path: "/members/{memberId}/photos", input: photoMemberInput, output: photoOkOutput, refuses: ["member not found"] }),
  list: declare({ method: "GET", path: "/members/{memberId}/photos", input: photoMemberInput, output: photoListOutput, refuses: ["member not found"] }),
  getPhotoUrl: declare({
    method: "GET",
    path: "/members/{memberId}/photos/url",
    input: photoMemberInput,
    output: photoUrlOutput,
    refuses: ["member not found", "the member has no photo"],
  }),
  // The members' own application.
  listOwnTargets: declare({ method: "GET", path: "/me/photo-targets", summary: "Signed-in member's own photo targets", output: photoTargetsOutput }),
  withdrawAllOwn: declare({
    method: "POST",
    path: "/me/photo-targets/withdraw-all",
    summary: "Withdraw photo consent at every linked gym",
    output: photoOkOutput,
  }),
  getOwnPhotoUrl: declare({ method: "GET", path: "/me/members/{memberId}/photo/url", input: photoMemberInput, output: photoUrlOutput }),
  withdrawOwn: declare({ method: "POST", path: "/me/members/{memberId}/photo/withdraw", input: photoMemberInput, output: photoOkOutput }),
  deleteOwn: declare({ method: "DELETE", path: "/me/members/{memberId}/photo", input: photoMemberInput, output: photoOkOutput }),
};
