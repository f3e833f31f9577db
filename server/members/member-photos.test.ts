/*
 * Follows a photo from consent through upload, replacement and withdrawal to deletion, fetching
 * the given addresses to see what they really serve. Both tests share one member, so the steps
 * build on each other.
 */
import { reception } from "@/server/testing/sample-gym";

let memberId: string;
beforeAll(async () => {
  memberId = (await reception.api.members.create({ displayName: "Rani Paul" })).id;
});

const photo = (text: string) => ({ memberId, contentType: "image/jpeg" as const, base64: Buffer.from(text).toString("base64") });
const noPhoto = { status: 404 };

test("a photo needs the member's consent and is gone with it, also for those who have its address", async () => {
  const { recordConsent, upload, getPhotoUrl, withdraw, list, delete: remove } = reception.api.memberPhotos;
  await expect(upload(photo("one"))).rejects.toMatchObject({ status: 409 });
  await recordConsent({ memberId });
  await expect(getPhotoUrl({ memberId })).rejects.toMatchObject(noPhoto);
  await upload(photo("one"));
  const first = await getPhotoUrl({ memberId });
  expect(await (await fetch(first.url)).text()).toBe("one");

  await upload(photo("other"));
  const second = await getPhotoUrl({ memberId });
  expect(await (await fetch(second.url)).text()).toBe("other");
  // Replacing a photo ends the old address as well.
  expect((await fetch(first.url)).status).toBe(404);
  // The text "other" is five bytes long; the size is that of the decoded photo, not of its base64.
  expect((await list({ memberId })).photos).toMatchObject([{ contentType: "image/jpeg", bytes: 5 }]);

  await withdraw({ memberId });
  expect((await fetch(second.url)).status).toBe(404);
  await recordConsent({ memberId });
  // Agreeing again does not bring back the file that the withdrawal removed.
  await expect(getPhotoUrl({ memberId })).rejects.toMatchObject(noPhoto);
  await remove({ memberId });
  // Deleting when nothing is left succeeds too.
  await remove({ memberId });
  expect(await list({ memberId })).toEqual({ photos: [] });
});

test("the largest photo arrives", async () => {
  await reception.api.memberPhotos.recordConsent({ memberId });
  // Exactly 2 MiB, 2 × 1,024 × 1,024 bytes, before base64 makes it about a third longer.
  const base64 = Buffer.alloc(2_097_152, 7).toString("base64");
  expect(await reception.api.memberPhotos.upload({ ...photo(""), base64 })).toMatchObject({ photo: { bytes: 2_097_152 } });
});
