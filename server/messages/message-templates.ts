/*
 * Holds the wording of messages to members as functions from facts to text, found by language and
 * then by purpose. The functions read no records and keep no state: dates and amounts arrive as
 * finished strings. A fact that is null selects another sentence, so no text shows a gap or the
 * word null.
 */
import type { MessageDraftLanguage, MessageDraftPurpose } from "@/contracts/messages/message-draft-values";

/**
 * Name and gym are there for each message, while the other facts may be null. A template that uses
 * one of those needs a wording for its absence too.
 */
export type MessageFacts = {
  name: string;
  gym: string;
  /** The last day of the member's latest period, when it lies ahead. */
  endsOn: string | null;
  /** The same day once it has passed. */
  endedOn: string | null;
  /** Null where nothing is due, or nothing that the sender may know of: the text has to be true of both. */
  due: string | null;
  /** What the sender wants to say. */
  note: string | null;
};

/**
 * Facts are passed by name, so each language can put them in the order that its grammar wants.
 */
type Template = (facts: MessageFacts) => string;
/**
 * A Record over the purposes makes a missing one a type error: a purpose added to the contract
 * doesn't compile until each language has a text for it.
 */
type Templates = Record<MessageDraftPurpose, Template>;

/** What is said of a membership follows from its dates, whether staff want to remind of its end or to ask back. */
const englishMembership: Template = ({ name, gym, endsOn, endedOn }) => {
  // The coming end is tested first. The caller sets at most one of the two dates, so the order
  // matters only if that changes.
  if (endsOn) return `Hi ${name}, your membership at ${gym} ends on ${endsOn}. Renew at the desk and keep training without a break.`;
  if (endedOn) return `Hi ${name}, your membership at ${gym} ended on ${endedOn}. Come by the desk and we'll set it up again.`;
  // Without either date no period was found for the member, so the text speaks of setting up a
  // membership and not of renewing one.
  return `Hi ${name}, you have no membership at ${gym} yet. Come by the desk and we'll set it up.`;
};

/**
 * Both membership purposes share one function. A renewal reminder asked for after the last day
 * therefore says that the membership ended, and a change of wording reaches both.
 */
const english: Templates = {
  renewal_reminder: englishMembership,
  // The amount may be several currencies joined by " + ", so the sentence has to read well around
  // a sum.
  payment_due: ({ name, gym, due }) =>
    due
      ? `Hi ${name}, ${due} of your membership at ${gym} is still due. You can pay at the desk. Thank you!`
      : `Hi ${name}, if a payment for your membership at ${gym} is still due, you can pay at the desk. Thank you!`,
  welcome: ({ name, gym }) => `Welcome to ${gym}, ${name}! Ask us at the desk whenever you need help with a machine or your plan.`,
  birthday: ({ name, gym }) => `Happy birthday, ${name}! All the best from everyone at ${gym}.`,
  missed_you: ({ name, gym }) => `Hi ${name}, we haven't seen you at ${gym} for a while. Is everything all right? We look forward to your next visit.`,
  plan_expired: englishMembership,
  // The branch brings its own punctuation: a note follows a colon and ends as the sender ended it,
  // while the general sentence starts with the full stop that closes the greeting.
  offer: ({ name, gym, note }) => `Hi ${name}, ${gym} has an offer for you${note ? `: ${note}` : ". Ask us at the desk for the details."}`,
  // The note is the message itself here, between the greeting and the gym's name as a signature.
  // Null brings a sentence that sends the member to the desk.
  custom: ({ name, gym, note }) => `Hi ${name}, ${note ?? "we have some news for you. Please ask at the desk."} – ${gym}`,
};

/**
 * The same three cases in the same order as in English. A case changed in one language has to
 * change in the others, or the same facts would tell members different things.
 */
const hindiMembership: Template = ({ name, gym, endsOn, endedOn }) => {
  if (endsOn) return `नमस्ते ${name}, ${gym} में आपकी सदस्यता ${endsOn} को समाप्त हो रही है। डेस्क पर नवीनीकरण कराएँ और बिना रुके अभ्यास जारी रखें।`;
  if (endedOn) return `नमस्ते ${name}, ${gym} में आपकी सदस्यता ${endedOn} को समाप्त हो गई है। डेस्क पर आइए, हम इसे फिर शुरू कर देंगे।`;
  return `नमस्ते ${name}, ${gym} में अभी आपकी कोई सदस्यता नहीं है। डेस्क पर आइए, हम इसे शुरू कर देंगे।`;
};

const hindi: Templates = {
  renewal_reminder: hindiMembership,
  // The wording without an amount stays conditional ("यदि"), as in English, so it claims no debt.
  payment_due: ({ name, gym, due }) =>
    due
      ? `नमस्ते ${name}, ${gym} की सदस्यता के लिए ${due} अभी बाकी है। आप डेस्क पर भुगतान कर सकते हैं। धन्यवाद!`
      : `नमस्ते ${name}, यदि ${gym} की सदस्यता का कोई भुगतान अभी बाकी है, तो आप डेस्क पर भुगतान कर सकते हैं। धन्यवाद!`,
  welcome: ({ name, gym }) => `${gym} में आपका स्वागत है, ${name}! किसी भी मशीन या योजना में मदद के लिए डेस्क पर पूछें।`,
  birthday: ({ name, gym }) => `जन्मदिन की हार्दिक शुभकामनाएँ, ${name}! ${gym} की पूरी टीम की ओर से।`,
  missed_you: ({ name, gym }) => `नमस्ते ${name}, आप कुछ समय से ${gym} नहीं आए। सब ठीक है? हमें आपका इंतज़ार है।`,
  plan_expired: hindiMembership,
  // The Hindi full stop belongs to the branch without a note; after a note none is added.
  offer: ({ name, gym, note }) => `नमस्ते ${name}, ${gym} में आपके लिए एक ऑफ़र है${note ? `: ${note}` : "। जानकारी के लिए डेस्क पर पूछें।"}`,
  custom: ({ name, gym, note }) => `नमस्ते ${name}, ${note ?? "आपके लिए एक सूचना है। कृपया डेस्क पर पूछें।"} – ${gym}`,
};

/**
 * Hindi in Latin letters. Its dates come with English month names, because the caller formats in
 * the Hindi locale for "hi" alone.
 */
const hinglishMembership: Template = ({ name, gym, endsOn, endedOn }) => {
  if (endsOn) return `Hi ${name}, ${gym} mein aapki membership ${endsOn} ko khatam ho rahi hai. Desk par renew karaiye aur training jaari rakhiye.`;
  if (endedOn) return `Hi ${name}, ${gym} mein aapki membership ${endedOn} ko khatam ho gayi hai. Desk par aaiye, hum phir se shuru kar denge.`;
  return `Hi ${name}, ${gym} mein abhi aapki koi membership nahin hai. Desk par aaiye, hum shuru kar denge.`;
};

const hinglish: Templates = {
  renewal_reminder: hinglishMembership,
  // Here "agar" carries the condition when no amount is known; dropping it would turn the text
  // into a claim.
  payment_due: ({ name, gym, due }) =>
    due
      ? `Hi ${name}, ${gym} ki membership ka ${due} abhi baaki hai. Aap desk par pay kar sakte hain. Thank you!`
      : `Hi ${name}, agar ${gym} ki membership ka koi payment abhi baaki hai, to aap desk par pay kar sakte hain. Thank you!`,
  welcome: ({ name, gym }) => `${gym} mein aapka swagat hai, ${name}! Machine ya plan mein help chahiye to desk par poochhiye.`,
  birthday: ({ name, gym }) => `Happy birthday, ${name}! ${gym} ki poori team ki taraf se.`,
  missed_you: ({ name, gym }) => `Hi ${name}, aap kuchh din se ${gym} nahin aaye. Sab theek hai? Hum aapka intezaar kar rahe hain.`,
  plan_expired: hinglishMembership,
  offer: ({ name, gym, note }) => `Hi ${name}, ${gym} mein aapke liye ek offer hai${note ? `: ${note}` : ". Details desk par poochhiye."}`,
  custom: ({ name, gym, note }) => `Hi ${name}, ${note ?? "aapke liye ek khabar hai. Please desk par poochhiye."} – ${gym}`,
};

/**
 * The caller indexes by language and purpose without a fallback, so each pair must exist. The two
 * nested Record types see to that when compiling.
 */
export const MESSAGE_TEMPLATES: Record<MessageDraftLanguage, Templates> = { en: english, hi: hindi, hinglish };
