/*
 * Pins the phone, link, consent and wording rules as plain functions, without rendering anything.
 * Most cases are tables of input and exact result, so a changed word or digit fails the row that
 * shows it.
 */
import { buildWhatsappAppUrl, buildWhatsappUrl, toWhatsappDigits } from "./chat-links";
import { WHATSAPP_PURPOSES, whatsappPurposeAvailability } from "./message-purposes";
import { buildWhatsappMessage, type WhatsappMessageValues } from "./message-texts";

// A number with its country code loses only the "+" or "00" and the punctuation. Ten digits left
// after the leading zeros get 91 in front, while the eight digits of "02 946 0958" do not. Six
// digits, sixteen digits and letters are refused with null instead of being cut to fit.
test.each([
  ["+44 20 7946-0958", "442079460958"],
  ["0044 (20) 7946 0958", "442079460958"],
  ["098765 43210", "919876543210"],
  ["00 98765 43210", "919876543210"],
  ["02 946 0958", "29460958"],
  ["123456", null],
  ["+1234567890123456", null],
  ["98765 43210 ext 5", null],
  ["  ", null],
  ["+", null],
  [null, null],
])("the phone %j is found as %j", (phone, digits) => expect(toWhatsappDigits(phone)).toBe(digits));

test("a text travels whole in both links", () => {
  // An unescaped "&" would end the text parameter early, and the line break has to survive as
  // well.
  const text = "Hi, it's due\nA&B?";
  expect(new URL(buildWhatsappUrl("919876543210", text)).searchParams.get("text")).toBe(text);
  expect(buildWhatsappAppUrl("919876543210", "a b")).toBe("whatsapp://send?phone=919876543210&text=a%20b");
});

test("promotion needs a known consent, essential messages none", () => {
  // Lists the purposes that a given consent leaves open: all seven with a yes, and the same two
  // essential ones for both a no and an unknown.
  const open = (optedIn: boolean | null) => WHATSAPP_PURPOSES.filter((purpose) => whatsappPurposeAvailability(purpose, optedIn).available);
  expect([open(true).length, open(false), open(null)]).toEqual([7, ["renewal_reminder", "payment_due"], ["renewal_reminder", "payment_due"]]);
  expect(whatsappPurposeAvailability("custom", false).reason).toBe("Opted out of promotional messages");
  expect(whatsappPurposeAvailability("custom", null).reason).toBe("Consent unavailable — only essential messages");
});

/**
 * These formatters leave their input recognisable: "<2031-03-05>" shows that the date was passed
 * on unchanged, and "INR 150" that the minor units were too.
 */
const formatters = { formatDate: (date: string) => `<${date}>`, formatMoney: (minor: number, currency: string) => `${currency} ${minor}` };
/**
 * The spaces around the name check the trimming. No currency is given, so the INR in the expected
 * text comes from the default.
 */
const KNOWN: WhatsappMessageValues = { memberName: " Asha Rao ", gymName: "Harbour", planName: "Gold", endDate: "2031-03-05", outstandingMinor: 150 };

// The sparse rows cover the fallbacks: a name of one space is greeted with "Hi,", and an
// outstanding 0 names no amount.
test.each<[(typeof WHATSAPP_PURPOSES)[number], WhatsappMessageValues, string]>([
  ["renewal_reminder", KNOWN, "Hi Asha, This is Harbour. Your Gold membership ends on <2031-03-05>. Reply here to renew or ask us anything."],
  ["renewal_reminder", { memberName: " " }, "Hi, Your membership is up for renewal. Reply here to renew or ask us anything."],
  ["payment_due", KNOWN, "Hi Asha, This is Harbour. An amount of INR 150 is pending on your account. Reply here once paid or if you need help."],
  ["payment_due", { outstandingMinor: 0 }, "Hi, You have a payment pending on your account. Reply here once paid or if you need help."],
  ["plan_expired", { planName: "Gold" }, "Hi, Your Gold membership has ended. Reply here to restart it."],
  ["birthday", KNOWN, "Hi Asha, Happy birthday! Have a wonderful day. — Team Harbour"],
  ["missed_you", {}, "Hi, We have not seen you in a while. Drop in this week — reply here and we'll set you up."],
  ["custom", KNOWN, "Hi Asha, "],
  ["custom", {}, ""],
])("%s with %j", (purpose, values, text) => expect(buildWhatsappMessage(purpose, values, formatters)).toBe(text));
