import { useState } from "react";
import { whenRead } from "@/api/saves";

type Said = {
  text: string;
  /** How the facts stood when the answer was lost; null where the outcome is known. */
  unclearSince: string | null;
  /** Takes the text's place once they have changed. */
  onceChanged: string;
};

type SaveWord = {
  word: string;
  say: (text: string) => void;
  sayUnclear: (text: string, onceChanged?: string) => Promise<void>;
};

const known = (text: string): Said => ({ text, unclearSince: null, onceChanged: "" });

/**
 * What became of a save, said beside the facts that it changes; `facts` names their state. That something may have been saved is said
 * only for as long as the record, read again, shows them as they were: then the truth stands there.
 */
export function useSaveWord(facts: string): SaveWord {
  const [said, setSaid] = useState(known(""));
  if (said.unclearSince !== null && said.unclearSince !== facts) setSaid(known(said.onceChanged));
  return {
    word: said.text,
    say: (text) => setSaid(known(text)),
    async sayUnclear(text, onceChanged = "") {
      await whenRead();
      setSaid({ text, unclearSince: facts, onceChanged });
    },
  };
}
