import { useState } from "react";

/**
 * The facts and the version with which a form began, for as long as somebody works on it. A list around it reads again by itself: a
 * form typed on old facts that then sent the new version would overwrite a colleague's change without a word.
 */
export function useHeld<Facts>(newest: Facts, isHeld: boolean): Facts {
  const [held, setHeld] = useState(newest);
  if (!isHeld && !Object.is(held, newest)) setHeld(newest);
  return isHeld ? held : newest;
}
