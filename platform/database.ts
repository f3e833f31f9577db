import type { DriverDb } from "./database-types";

/** Opens a database file by its name alone; a new one is made empty. */
export async function openDriverDb(_fileName: string): Promise<DriverDb> {
  throw new Error("not there yet");
}

/** Deletes a closed database file together with its side files. */
export async function deleteDriverDb(_fileName: string): Promise<void> {
  throw new Error("not there yet");
}

/** The names of the files in the database folder. */
export async function listDriverDbFiles(): Promise<string[]> {
  throw new Error("not there yet");
}
