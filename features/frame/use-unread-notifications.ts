import { useFocusEffect } from "expo-router";
import { useCallback, useState } from "react";
import { readApiOutcome } from "@/api/api-outcome";
import { gymApi } from "@/api/gym-api";

/** Read each time the screen comes to the front; a failed read keeps the last count. */
export function useUnreadNotifications(businessId: string | null): number {
  const [count, setCount] = useState(0);
  useFocusEffect(
    useCallback(() => {
      if (businessId === null) return;
      let current = true;
      void readApiOutcome(() => gymApi(businessId).staffNotifications.unread()).then((answer) => {
        if (current && answer.ok) setCount(answer.data.unread);
      });
      return () => {
        current = false;
      };
    }, [businessId]),
  );
  return count;
}
