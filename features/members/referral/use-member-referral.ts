import { gymApi } from "@/api/gym-api";
import { whenRead } from "@/api/saves";
import { useOneAtATime } from "@/data/saves/use-one-at-a-time";
import { classifyWriteFailure } from "@/data/saves/write-attempts";
import { useSaveWord } from "@/features/members/use-save-word";
import { buildSetReferralInput, mapReferralFailure, type ReferralPick } from "./referral-rules";

type ReferralFacts = { businessId: string; memberId: string; referrerId: string | null };

/** Changes who brought the member. */
export function useMemberReferral({ businessId, memberId, referrerId }: ReferralFacts) {
  const { busy, run: save } = useOneAtATime();
  const { word: error, say, sayUnclear } = useSaveWord(referrerId ?? "");
  const change = (next: ReferralPick | null, onChanged: () => void) =>
    save(async () => {
      say("");
      try {
        await gymApi(businessId).members.setReferral(buildSetReferralInput(memberId, next));
      } catch (failure) {
        const { message } = mapReferralFailure(failure);
        return classifyWriteFailure(failure) === "ambiguous" ? sayUnclear(message) : say(message);
      }
      await whenRead();
      onChanged();
    });
  return { busy, error, change, forgetError: () => say("") };
}
