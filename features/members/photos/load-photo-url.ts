import { gymApi } from "@/api/gym-api";
import { getStaffSessionEpoch } from "@/api/session-epoch";
import { isLocalOptimisticId } from "@/data/outbox/local-rows";
import { createConcurrencyLimiter } from "./concurrency-limiter";
import { isDefinitiveNoPhoto, isFreshPhotoUrl, type MemberPhotoUrl, type PhotoOwner } from "./photo-rules";

/** `photo` is null for a member without one. */
type Answer = { photo: MemberPhotoUrl | null; answeredAt: number };

/** Somebody may take the first photo of a member on another phone. */
const NO_PHOTO_HOLDS_MS = 300_000;

const inTurn = createConcurrencyLimiter(4);

let known = { epoch: -1, answers: new Map<string, Answer>() };

/** What the server said within this session. */
function knownAnswers(): Map<string, Answer> {
  const epoch = getStaffSessionEpoch();
  if (known.epoch !== epoch) known = { epoch, answers: new Map() };
  return known.answers;
}

const keyOf = ({ businessId, memberId }: PhotoOwner) => `${businessId}/${memberId}`;

/**
 * Where a member's photo can be read. The server is asked again only when its last answer has run out or was forgotten, and
 * not for somebody who has left the screen before the turn came.
 */
export async function loadPhotoUrl(owner: PhotoOwner, isWanted: () => boolean): Promise<MemberPhotoUrl | null> {
  if (isLocalOptimisticId(owner.memberId)) return null;
  const answers = knownAnswers();
  const last = answers.get(keyOf(owner));
  if (last && stillHolds(last)) return last.photo;
  return inTurn(async () => {
    if (!isWanted()) return null;
    const photo = await askForPhotoUrl(owner);
    answers.set(keyOf(owner), { photo, answeredAt: performance.now() });
    return photo;
  });
}

function stillHolds({ photo, answeredAt }: Answer): boolean {
  return photo ? isFreshPhotoUrl(photo.expires, Date.now()) : performance.now() - answeredAt < NO_PHOTO_HOLDS_MS;
}

/** After a change, or when a picture could not be drawn. */
export function forgetPhotoUrl(owner: PhotoOwner): void {
  knownAnswers().delete(keyOf(owner));
}

/** For somebody who asks for the newest state of everything. */
export function forgetPhotoUrls(): void {
  knownAnswers().clear();
}

async function askForPhotoUrl({ businessId, memberId }: PhotoOwner): Promise<MemberPhotoUrl | null> {
  try {
    const { url, expires } = await gymApi(businessId).memberPhotos.getPhotoUrl({ memberId });
    return { url, expires };
  } catch (failure) {
    if (isDefinitiveNoPhoto(failure)) return null;
    throw failure;
  }
}
