import { memberInitials } from "@/features/members/photos/photo-rules";

type Text = string | null | undefined;

/** The initials of the name, or of the e-mail address when no word of the name begins with a letter. */
export function accountInitials(name: Text, email: Text): string {
  const ofName = memberInitials(name ?? "");
  if (ofName !== "?") return ofName;
  const [mailbox = ""] = (email ?? "").split("@");
  const pieces = mailbox.split(/[._+-]+/).filter(Boolean);
  const letters = pieces.slice(0, 2).map((piece) => [...piece][0]);
  return letters.join("").toLocaleUpperCase("en-IN") || "?";
}

/** "front_desk" reads "Front Desk"; capitals stay. */
export function staffRoleLabel(role: Text): string {
  const words = (role ?? "").trim().replaceAll("_", " ");
  return words.replace(/(?<![A-Za-z0-9])[a-z]/g, (letter) => letter.toUpperCase()) || "Staff";
}

export function accountGymLabel(gymName: Text): string {
  return gymName?.trim() || "No gym selected";
}
