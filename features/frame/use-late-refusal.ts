import { confirmDialog } from "@/platform/page/confirm-dialog";
import { useIsShown } from "@/platform/page/in-front";

/** Tells a refusal to staff who have left the form during the save, and would take it for done. False while the form is open. */
export function useLateRefusal(title: string): (message: string) => boolean {
  const isOpen = useIsShown();
  return (message) => {
    if (isOpen.current) return false;
    void confirmDialog({ title, message, confirmLabel: "OK" });
    return true;
  };
}
