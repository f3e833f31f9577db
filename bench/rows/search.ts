/*
 * Times four typed searches over 10,000 local members, next to reading the same table in full four
 * times. Preparation plants a rare name and takes a phone number and a member number from an
 * existing row, so that each query has something to find. Both sides run through one timing
 * function inside the desk's store.
 */
import type { PullStore } from "@/data/local/staff-db";
import { Desk } from "@/testing/phones/desk";
import { GymServer } from "@/testing/phones/gym-server";
import type { BenchRow, Sample } from "../row";

const MEMBERS = 10_000;
const READ_ALL = "SELECT id, display_name, member_number, phone, email, status, payload FROM members";

let server: GymServer;
let desk: Desk;
/** A rare name, the start of many names and of nearly all phone numbers, and an exact member number, as staff type them. */
let queries: string[];

export const row: BenchRow = {
  name: "member-search",
  compares: "four searches in 10,000 members, against reading their rows without matching",
  unit: "ms",
  limit: 0.12,
  rounds: 15,
  prepare: async () => {
    server = await GymServer.start();
    await server.reset(MEMBERS);
    desk = await Desk.open(server);
    // Three rows from the middle of the table get the name that "quil" looks for, in both name
    // columns so that they agree.
    await desk.inStore((store) =>
      store.exec(
        "UPDATE members SET display_name = 'Zubeida Quill', display_name_lower = 'zubeida quill' WHERE id IN (SELECT id FROM members LIMIT 3 OFFSET 4000)",
      ),
    );
    const someone = await desk.inStore((store) =>
      store.queryFirst<{ phone: string; member_number: string }>(`${READ_ALL} WHERE phone <> '' LIMIT 1 OFFSET 5000`),
    );
    queries = ["quil", "an", someone!.phone.slice(0, 5), someone!.member_number];
  },
  ours: () =>
    timed(async (store, query) => {
      const found = await desk.app.searchLocalMembers(store, query);
      // A search that finds nobody might be quick for the wrong reason, so it fails the row.
      if (found.length === 0) throw new Error(`Nobody was found by ${query}.`);
    }),
  // The query is ignored here: the full read simply runs once for each of the four.
  reference: () => timed((store) => store.queryAll(READ_ALL)),
  finish: async () => server.stop(),
};

function timed(look: (store: PullStore, query: string) => Promise<unknown>): Promise<Sample> {
  return desk.inStore(async (store) => {
    const started = performance.now();
    for (const query of queries) await look(store, query);
    return { value: performance.now() - started };
  });
}
