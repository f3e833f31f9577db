type Profile = { name: string; city: string | null; timezone: string; currency: string };

/** The letter that stands for a gym, and where it is at work. */
export function gymGlance({ name, city, timezone, currency }: Profile): { letter: string; line: string } {
  const [first = "G"] = name.trim();
  return { letter: first.toUpperCase(), line: [city || "City not set", timezone, currency].join(" · ") };
}
