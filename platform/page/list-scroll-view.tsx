/** Phones draw a list's rows well enough in their own scroll view. */
export const ListScrollView = undefined;
