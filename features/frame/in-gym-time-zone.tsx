import { Fragment, type ReactNode, use, useEffect, useState, useSyncExternalStore } from "react";
import { useInFront, useIsInFront } from "@/platform/page/in-front";
import { isSomethingEntered, ScreenEntries } from "@/ui/forms/screen-entries";
import { gymTimeZone, subscribeGymTimeZone } from "@/ui/text/gym-time-zone";

/**
 * Days and times that were drawn once stay as they are: the React Compiler remembers the texts. When the gym's time zone changes, its
 * screens are drawn anew behind the one in front, and that one once it is left; never while that would take away what is entered there.
 */
export function InGymTimeZone({ children }: { children: ReactNode }) {
  const timeZone = useSyncExternalStore(subscribeGymTimeZone, gymTimeZone, gymTimeZone);
  const [drawnIn, setDrawnIn] = useState(timeZone);
  const entries = use(ScreenEntries);
  const isInFront = useIsInFront();
  // None is known for a moment while another gym is being opened.
  const isOld = Boolean(drawnIn && timeZone) && drawnIn !== timeZone;
  const drawAnew = () => {
    if (!isSomethingEntered(entries)) setDrawnIn(timeZone);
  };
  useEffect(() => {
    if (isOld && !isInFront()) drawAnew();
  });
  useInFront(isOld ? () => drawAnew : null);
  return <Fragment key={drawnIn}>{children}</Fragment>;
}
