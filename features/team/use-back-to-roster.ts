import { useNavigation, useRouter } from "expo-router";

/** Goes back one screen; after a reload or from a typed address there is none, and the roster opens. */
export function useBackToRoster(businessId: string): () => void {
  const router = useRouter();
  const navigation = useNavigation();
  return () => {
    // The router itself would also go back to another tab.
    if ((navigation.getState()?.index ?? 0) > 0) router.back();
    else router.replace({ pathname: "/staff/live/(tabs)/more/team", params: { businessId } });
  };
}
