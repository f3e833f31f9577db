/**
 * An empty object: no procedure is declared under this export.
 */
export const branchesContract = {};
