/*
 * Holds a member's photo as a photo record and a file under the same id, and accepts one only
 * while consent stands. Upload checks the consent, clears what was there and puts both; withdraw
 * takes away the file alone, and delete takes both. An address is therefore given only when record
 * and file are both found.
 */
import { randomUUID } from "node:crypto";
import { type GymCall, isDeskStaff } from "@/server/calls/call";
import { family } from "@/server/calls/family";
import { members } from "@/server/records/members/member";
import { type MemberPhoto, memberPhotos, photoConsents } from "@/server/records/members/member-photo";
import { files } from "@/server/store/files";
import type { Records } from "@/server/store/records";
import { refuse } from "@/server/store/refusal";

export const memberPhotosFamily = family("memberPhotos", {
  recordConsent: {
    allow: isDeskStaff,
    run: ({ records, account, now }, { memberId }) => {
      records.need(members, memberId, "member not found");
      // Filed under the member's id, so recording again replaces the earlier consent and sets
      // withdrawnAt back to null.
      records.put(photoConsents, { id: memberId, recordedByAccountId: account.id, recordedAt: now, withdrawnAt: null });
      return { ok: true };
    },
  },

  withdraw: {
    allow: isDeskStaff,
    run: ({ records, now }, { memberId }) => {
      records.need(members, memberId, "member not found");
      const consent = records.get(photoConsents, memberId);
      // A second withdrawal keeps the time of the first. With no consent on record nothing is put,
      // but files are still cleared below.
      if (consent) records.put(photoConsents, { ...consent, withdrawnAt: consent.withdrawnAt ?? now });
      // Addresses that were given out must stop working too; the photo itself stays listed until it is deleted.
      for (const { id } of photosOf(records, memberId)) records.remove(files, id);
      return { ok: true };
    },
  },

  upload: {
    allow: isDeskStaff,
    run: ({ records, now }, { memberId, contentType, base64 }) => {
      records.need(members, memberId, "member not found");
      const consent = records.get(photoConsents, memberId);
      if (!consent || consent.withdrawnAt !== null) refuse(409, "the member has not agreed to a photo");
      const bytes = Buffer.from(base64, "base64");
      // Buffer.from skips what is not base64 instead of throwing, so an empty result is the sign
      // of unreadable input.
      if (bytes.length === 0) refuse(400, "the photo could not be read");
      // Comes after the checks, so a refused upload leaves the old photo in place.
      removePhotos(records, memberId);
      const photo = records.put(memberPhotos, { id: randomUUID(), memberId, contentType, bytes: bytes.length, createdAt: now });
      // Sharing the id is what lets photoUrl and the removals find the file from the photo.
      records.put(files, { id: photo.id, contentType, base64 });
      return { photo: photoAnswer(photo) };
    },
  },

  delete: {
    allow: isDeskStaff,
    run: ({ records }, { memberId }) => {
      records.need(members, memberId, "member not found");
      removePhotos(records, memberId);
      return { ok: true };
    },
  },

  list: { run: ({ records }, { memberId }) => ({ photos: photosOf(records, memberId).map(photoAnswer) }) },

  getPhotoUrl: { run: (call, { memberId }) => photoUrl(call, memberId) },
});

function photoUrl({ records, gym, fileUrl }: GymCall, memberId: string) {
  const [photo] = photosOf(records, memberId);
  // After a withdrawal the photo is there without its file, and the answer is the same 404 as for
  // no photo.
  return photo && records.get(files, photo.id) ? fileUrl(gym.id, photo.id) : refuse(404, "the member has no photo");
}

function photosOf(records: Records, memberId: string): MemberPhoto[] {
  records.need(members, memberId, "member not found");
  return records.where(memberPhotos, { memberId });
}

function removePhotos(records: Records, memberId: string): void {
  for (const { id } of photosOf(records, memberId)) {
    records.remove(files, id);
    records.remove(memberPhotos, id);
  }
}

const photoAnswer = ({ memberId: _, ...photo }: MemberPhoto) => photo;
