import { useState } from "react";
import type { OnlineQueryState } from "@/ui/loading/online-query";

/** What the read of `subject` brought last, also while it runs anew or after it failed: an open form must outlive both. */
export function useLastReady<Data>({ data }: OnlineQueryState<Data>, subject: string): Data | null {
  const [last, setLast] = useState<{ subject: string; data: Data } | null>(null);
  if (data !== null && (last?.data !== data || last.subject !== subject)) setLast({ subject, data });
  return data ?? (last?.subject === subject ? last.data : null);
}
