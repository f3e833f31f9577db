import { useRef, useState } from "react";

/**
 * A form sheet over a section. Once its form has sent something, closing it reads the section anew: an answer may have been
 * lost, or somebody else may have been quicker, and the next sheet must not begin with old values.
 */
export function useSaveSheet<Subject>(reload: () => void) {
  const [open, setOpen] = useState<Subject | null>(null);
  const [busy, setBusy] = useState(false);
  const wasSent = useRef(false);
  const onBusyChange = (isSending: boolean) => {
    wasSent.current ||= isSending;
    setBusy(isSending);
  };
  const close = () => {
    setOpen(null);
    if (wasSent.current) reload();
    wasSent.current = false;
  };
  return { open, setOpen, busy, onBusyChange, close };
}
