import { router } from "expo-router";
import { useEffect } from "react";
import { discardPickedPhotos } from "@/platform/storage/picked-photos";
import { readPhotoCutShort } from "./photo-under-way";

/** Leads back to the member whose photo was being taken when the phone ended the application; the record goes on from there. */
export function usePhotoCutShort(): void {
  useEffect(() => {
    void readPhotoCutShort().then((owner) => {
      if (owner) router.push({ pathname: "/staff/live/members/[memberId]", params: owner });
      else discardPickedPhotos();
    });
  }, []);
}
