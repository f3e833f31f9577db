import { useCallback, useState } from "react";
import { classifyWriteError, writeFailureCopy } from "./write-failure";

type DirectWrite = {
  pending: boolean;
  failure: string | null;
  /** True when the call succeeded; never fails. The same function for the life of the component. */
  run: (write: () => Promise<unknown>) => Promise<boolean>;
};

/** A write whose procedure takes no request key: sent once, and never held for a retry. Disable its button while `pending`. */
export function useDirectWrite(): DirectWrite {
  const [pending, setPending] = useState(false);
  const [failure, setFailure] = useState<string | null>(null);
  const run = useCallback(async (write: () => Promise<unknown>) => {
    setPending(true);
    setFailure(null);
    const message = await failureOf(write);
    setFailure(message);
    setPending(false);
    return message === null;
  }, []);
  return { pending, failure, run };
}

async function failureOf(write: () => Promise<unknown>): Promise<string | null> {
  try {
    await write();
    return null;
  } catch (error) {
    const kind = classifyWriteError(error);
    return kind === "ambiguous" ? "The result is unclear — check the records before trying again." : writeFailureCopy(kind);
  }
}
