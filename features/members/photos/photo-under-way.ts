import { getStaffShift } from "@/api/session-epoch";
import { readSessionAccount } from "@/data/local/scopes/session-account";
import { secureStorage } from "@/platform/storage/secure-storage";

type PhotoOwner = { businessId: string; memberId: string };

const KEY = "tovrek-staff-photo-under-way";

/** Whose photo was under way when the application was ended, until the member's record asks. */
let cutShort: { memberId: string; shift: number } | null = null;

/**
 * Runs while another application takes the photo. A phone short of memory ends this one behind it: the note of whose photo it is
 * stays then, and the next start finds it.
 */
export async function withPhotoNoted<Photo>(owner: PhotoOwner, pick: () => Promise<Photo>): Promise<Photo> {
  await secureStorage.setItem(KEY, JSON.stringify({ ...owner, accountId: await readSessionAccount() })).catch(() => undefined);
  try {
    return await pick();
  } finally {
    await secureStorage.deleteItem(KEY).catch(() => undefined);
  }
}

/**
 * Tells it to one start only: whatever keeps the record from opening must not lead there each morning. Whoever has signed in since hears
 * nothing of it. Never fails.
 */
export async function readPhotoCutShort(): Promise<PhotoOwner | null> {
  const text = await secureStorage.getItem(KEY).catch(() => null);
  if (text === null) return null;
  await secureStorage.deleteItem(KEY).catch(() => undefined);
  const { accountId, ...owner } = JSON.parse(text);
  if (accountId !== (await readSessionAccount())) return null;
  cutShort = { memberId: owner.memberId, shift: getStaffShift() };
  return owner;
}

/** True once. */
export function takePhotoCutShort(memberId: string): boolean {
  if (cutShort?.memberId !== memberId || cutShort.shift !== getStaffShift()) return false;
  cutShort = null;
  return true;
}
