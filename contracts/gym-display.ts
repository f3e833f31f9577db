/**
 * Exports a contract object on which no endpoint is declared.
 */
export const gymDisplayContract = {};
