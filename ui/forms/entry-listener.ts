import { createContext } from "react";

/** For a form that hears whenever something is typed or chosen in it. */
export const EntryListener = createContext<(() => void) | null>(null);
