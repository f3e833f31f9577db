/*
 * Drives the message sheet as staff would, by pressing its buttons and chips, with the staff API
 * and the network state replaced by mocks. The two API mocks are shared by the tests and set again
 * before each one, so a test states only the answer that differs.
 */
import { fireEvent, render, screen } from "@testing-library/react-native";
import { Linking } from "react-native";
import { MessageOnWhatsapp } from "./message-on-whatsapp";

/**
 * Jest lifts the mock calls above the imports and lets their factories use outer variables only
 * when the names begin with "mock". These are read inside forBusiness, after they have been
 * assigned.
 */
const mockDraft = jest.fn();
const mockConsent = jest.fn();
jest.mock("@/api/staff-api", () => ({
  staffApi: { forBusiness: () => ({ messageDrafts: { draft: mockDraft }, whatsappReminders: { getConsent: mockConsent } }) },
}));
jest.mock("@/platform/network/network-state", () => ({ subscribeNetworkState: () => () => {} }));

const press = (name: string) => fireEvent.press(screen.getByRole("button", { name }));
const message = () => screen.getByLabelText("Message").props.value;
const chip = (purpose: string) => screen.getByRole("radio", { name: purpose });

async function openSheet() {
  await render(<MessageOnWhatsapp phone="98765 43210" memberName="Asha Rao" businessId="gym" memberId="m" />);
  await press("WhatsApp");
}

beforeEach(() => {
  // The reset also drops a rejection that an earlier test left behind. Consent then answers yes
  // unless a test says otherwise.
  mockConsent.mockReset().mockResolvedValue({ optedIn: true });
  mockDraft.mockReset();
});

test("each opening starts with the ready text and asks for the consent anew", async () => {
  await openSheet();
  expect(chip("Birthday")).toBeEnabled();
  await fireEvent.press(chip("Custom"));
  expect(message()).toBe("Hi Asha, ");
  await press("Close");
  // Only the second opening fails to learn the consent, so a Birthday chip that is now disabled
  // proves that the first answer was not reused.
  mockConsent.mockRejectedValue(new Error("no answer"));
  await press("WhatsApp");
  expect(message()).toBe("Hi Asha, Your membership is up for renewal. Reply here to renew or ask us anything.");
  expect(chip("Birthday")).toBeDisabled();
  expect(chip("Payment due")).toBeEnabled();
});

test.each([
  { code: "TOO_MANY_REQUESTS", says: "Daily AI draft limit reached. Use a ready message instead." },
  { code: undefined, says: "The AI draft could not be written. Edit the text instead." },
])("a draft that failed with $code leaves the text and says why", async ({ code, says }) => {
  mockDraft.mockRejectedValue({ code });
  await openSheet();
  const before = message();
  await press("Write with AI");
  expect(screen.getByText(says)).toBeTruthy();
  expect(message()).toBe(before);
});

test("a draft never replaces the text of a purpose chosen meanwhile, and holds the sheet open", async () => {
  let answer = (_draft: { text: string }) => {};
  // The resolver is kept, so the test decides when the draft arrives.
  mockDraft.mockReturnValue(new Promise((resolve) => (answer = resolve)));
  await openSheet();
  await press("Write with AI");
  // Close is pressed while the draft is still being written; the next chip can only be pressed if
  // the sheet stayed open.
  await press("Close");
  await fireEvent.press(chip("Custom"));
  answer({ text: "Renew today!" });
  // The button gets this name back once the writing has ended, so the text is compared after the
  // late draft was handled.
  expect(await screen.findByRole("button", { name: "Write with AI" })).toBeTruthy();
  expect(message()).toBe("Hi Asha, ");
});

test("without the application the web site opens, and without that the sheet says so", async () => {
  jest.spyOn(Linking, "canOpenURL").mockResolvedValue(false);
  // The first web link opens and the second is rejected, which covers both outcomes in one sheet.
  const open = jest.spyOn(Linking, "openURL").mockResolvedValueOnce(undefined).mockRejectedValueOnce(new Error("no browser"));
  await openSheet();
  await press("Open WhatsApp");
  expect(open.mock.calls[0]![0]).toMatch(/^https:\/\/wa\.me\/919876543210\?text=Hi%20Asha/);
  await press("Open WhatsApp");
  expect(screen.getByText("WhatsApp could not be opened on this phone.")).toBeTruthy();
});
