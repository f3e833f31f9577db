import { useState } from "react";

/**
 * Somebody who is found by what staff type, and then chosen. What is typed `waits` for a choice of its own: whoever was chosen before must
 * not be taken for them, and counts again only once the text is emptied.
 */
export function useTypedChoice<Choice>(first: Choice | null = null) {
  const [text, setText] = useState("");
  const [chosen, setChosen] = useState(first);
  const [isAnswered, setAnswered] = useState(false);
  const waits = !isAnswered && text.trim() !== "";
  return {
    text,
    type: (typed: string) => {
      setText(typed);
      setAnswered(false);
    },
    waits,
    chosen: waits ? null : chosen,
    choose: (choice: Choice | null) => {
      setChosen(choice);
      setAnswered(choice !== null);
    },
  };
}
