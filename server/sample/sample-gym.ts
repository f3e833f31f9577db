import { type Gym, gyms } from "@/server/records/gyms";
import { Records } from "@/server/store/records";
import type { Store } from "@/server/store/store";

/** The sample gym is the first that was made. */
export function sampleGym(store: Store): { gym: Gym; records: Records } {
  const [gym] = new Records(store, null).all(gyms);
  if (!gym) throw new Error("There is no sample gym.");
  return { gym, records: new Records(store, gym.id) };
}
