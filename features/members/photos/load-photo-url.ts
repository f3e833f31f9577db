import { gymApi } from "@/api/gym-api";
import { getStaffSessionEpoch } from "@/api/session-epoch";
import { isLocalOptimisticId } from "@/data/outbox/local-rows";
import { createConcurrencyLimiter } from "./concurrency-limiter";
import { isDefinitiveNoPhoto, isFreshPhotoUrl, type MemberPhotoUrl, type PhotoOwner } from "./photo-rules";

/** `photo` is null for a member without one. `photoIds` are those that the member had then, once somebody has told them. */
type Answer = { photo: MemberPhotoUrl | null; answeredAt: number; photoIds?: string };

/** Somebody may take the first photo of a member on another phone. */
const NO_PHOTO_HOLDS_MS = 300_000;

/** A record asks for the address and for the list of photos together. */
const SAME_MOMENT_MS = 10_000;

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
 * not for somebody who has left the screen before the turn came. Whoever knows the `photoIds` of the member gets no earlier photo.
 */
export async function loadPhotoUrl({ photoIds, ...owner }: PhotoOwner & { photoIds?: string }, isWanted: () => boolean): Promise<MemberPhotoUrl | null> {
  if (isLocalOptimisticId(owner.memberId)) return null;
  const answers = knownAnswers();
  const note = (photo: MemberPhotoUrl | null) => {
    answers.set(keyOf(owner), { photo, photoIds, answeredAt: performance.now() });
    return photo;
  };
  if (photoIds === "") return note(null);
  const last = answers.get(keyOf(owner));
  if (last && stillHolds(last) && isOf(last, photoIds)) return last.photo;
  // Nobody else is to go by it either, should there be no new one now.
  answers.delete(keyOf(owner));
  return inTurn(async () => (isWanted() ? note(await askForPhotoUrl(owner)) : null));
}

function stillHolds({ photo, answeredAt }: Answer): boolean {
  return photo ? isFreshPhotoUrl(photo.expires, Date.now()) : performance.now() - answeredAt < NO_PHOTO_HOLDS_MS;
}

function isOf(answer: Answer, photoIds: string | undefined): boolean {
  if (photoIds === undefined) return true;
  if (performance.now() - answer.answeredAt < SAME_MOMENT_MS) answer.photoIds ??= photoIds;
  return answer.photoIds === photoIds;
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
