import { useRouter } from "expo-router";
import { View } from "react-native";
import { staffApi } from "@/api/staff-api";
import { FollowUpList } from "@/features/home/overview/follow-up-list";
import { openOverviewLink } from "@/features/home/overview/overview-link";
import { ActionButton } from "@/ui/blocks/action-button";
import { Panel } from "@/ui/blocks/panel";
import { isSomethingEntered } from "@/ui/forms/screen-entries";
import { OnlineGate } from "@/ui/loading/online-gate";
import { useScreenRefreshSlot } from "@/ui/loading/screen-refresh";
import { useStill } from "@/ui/loading/use-still";
import { useFollowUps } from "./use-follow-ups";

/** What the gym should see to today. Nothing in a build without the staff API, nor for who does not belong to the gym. */
export function AttentionPanel({ businessId }: { businessId: string }) {
  return staffApi ? <FollowUps businessId={businessId} /> : null;
}

function FollowUps({ businessId }: { businessId: string }) {
  const router = useRouter();
  const { still, hold, release } = useStill(useFollowUps(businessId));
  const { isMember, today, factsOf, money, isMoneyMissing, reload } = still;
  useScreenRefreshSlot({ reload });
  // The tabs are open below this screen: pushed from here, a link would open them once more with each visit. It leads back to the list that
  // is open there, but opens one above whatever somebody has entered.
  const push: typeof router.push = (link) => {
    if (!router.canDismiss() || !isSomethingEntered()) return router.dismissTo(link);
    router.dismiss();
    router.navigate(link);
  };
  if (!isMember) return null;
  return (
    <View onTouchStart={hold} onTouchEnd={release} onTouchCancel={release}>
      <OnlineGate isFigures state={today} what="today's summary" section="Needs attention">
        {(summary) => (
          <Panel title="Needs attention" info={INFO}>
            <FollowUpList facts={factsOf(summary)} money={money} onOpen={(link) => openOverviewLink(link, businessId, { push })}>
              {isMoneyMissing ? <ActionButton label="Try again" variant="quiet" onPress={reload} /> : null}
            </FollowUpList>
          </Panel>
        )}
      </OnlineGate>
    </View>
  );
}

const INFO = ["Only rows this account may read are listed.", "Payments awaiting confirmation and outstanding balances appear only if your role may see them."];
