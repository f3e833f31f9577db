import { useEffect, useState } from "react";
import { PATIENCE_MS } from "@/platform/network/silent-connection";

/** The line of something that is being waited for; it says so when that takes long, as over a slow network. */
export function useWaitingLine(line: string): string {
  const [longAwaited, setLongAwaited] = useState<string | null>(null);
  useEffect(() => {
    const timer = setTimeout(() => setLongAwaited(line), PATIENCE_MS);
    return () => clearTimeout(timer);
  }, [line]);
  return longAwaited === line ? `${line} This takes longer than usual.` : line;
}
