/*
 * Renders the gym selector twice, once with two memberships, one of them long-named, and once with
 * an empty list and the sentence for it.
 */
import { GymSelector } from "@/features/shell/gym-selector";

const GYMS = [
  { id: "7a1c0000-0000-4000-8000-000000000001", name: "Tovrek Indiranagar" },
  { id: "7a1c0000-0000-4000-8000-000000000002", name: "Tovrek Strength and Conditioning Centre Koramangala" },
];

export function GymSamples() {
  return (
    <>
      <GymSelector memberships={GYMS} emptyCopy="" />
      <GymSelector memberships={[]} emptyCopy="This account has no gym membership yet." />
    </>
  );
}
