/** Said where nobody was found in a copy that is still being filled. */
export const INCOMPLETE_COPY = "This phone's copy of the gym is not complete yet, so a member may be missing here. Sync once online.";
