/*
 * Checks that a phone or e-mail link that fails to open ends in a dialog with the number or
 * address itself. Links and dialog are mocked.
 */
import { fireEvent, render, screen, waitFor } from "@testing-library/react-native";
import type { LocalMember } from "@/data/local/readers";
import { openLink } from "@/platform/device/links";
import { confirmDialog } from "@/platform/page/confirm-dialog";
import { MemberContact } from "./member-contact";

jest.mock("@/platform/device/links", () => ({ openLink: jest.fn() }));
jest.mock("@/platform/page/confirm-dialog", () => ({ confirmDialog: jest.fn() }));

/**
 * The number has spaces here but none in the dialog, which shows it as it is dialled.
 */
const member = { phone: "+91 98765 43210", email: "asha@tovrek.test", createdAt: "2026-12-01T10:00:00Z", updatedAt: "2026-12-01T10:00:00Z" } as LocalMember;

test.each([
  { press: /^Call /, shown: "+919876543210" },
  { press: /^Email /, shown: "asha@tovrek.test" },
])("a device that cannot open the link shows $shown instead", async ({ press, shown }) => {
  jest.mocked(openLink).mockRejectedValue(new Error("No application"));
  await render(<MemberContact member={member} notes={[]} isPhoneShown={false} onTogglePhone={() => {}} />);
  // The number is masked in this rendering, so the pattern holds only the start of the link's
  // name.
  await fireEvent.press(screen.getByRole("link", { name: press }));
  await waitFor(() => expect(confirmDialog).toHaveBeenLastCalledWith(expect.objectContaining({ message: shown })));
});
