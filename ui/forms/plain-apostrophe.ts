/** IPhones type D’Souza. Others write D'Souza, and without this the two would not find each other. */
export function withPlainApostrophe(typed: string): string {
  return typed.replace(/[‘’]/g, "'");
}
