import type { MessageDraftLanguage, MessageDraftPurpose } from "@/contracts/messages/message-draft-values";

export type MessageFacts = {
  name: string;
  gym: string;
  /** The last day of the member's latest period, when it lies ahead. */
  endsOn: string | null;
  /** The same day once it has passed. */
  endedOn: string | null;
  due: string | null;
  /** What the sender wants to say. */
  note: string | null;
};

type Templates = Record<MessageDraftPurpose, (facts: MessageFacts) => string>;

const english: Templates = {
  renewal_reminder: ({ name, gym, endsOn }) =>
    `Hi ${name}, your membership at ${gym} ends ${endsOn ? `on ${endsOn}` : "soon"}. Renew at the desk and keep training without a break.`,
  payment_due: ({ name, gym, due }) =>
    `Hi ${name}, ${due ? `${due} of your membership at ${gym} is` : `a payment for your membership at ${gym} is`} still due. You can pay at the desk. Thank you!`,
  welcome: ({ name, gym }) => `Welcome to ${gym}, ${name}! Ask us at the desk whenever you need help with a machine or your plan.`,
  birthday: ({ name, gym }) => `Happy birthday, ${name}! All the best from everyone at ${gym}.`,
  missed_you: ({ name, gym }) => `Hi ${name}, we haven't seen you at ${gym} for a while. Is everything all right? We look forward to your next visit.`,
  plan_expired: ({ name, gym, endedOn }) =>
    `Hi ${name}, your membership at ${gym} ended${endedOn ? ` on ${endedOn}` : ""}. Come by the desk and we'll set it up again.`,
  offer: ({ name, gym, note }) => `Hi ${name}, ${gym} has an offer for you${note ? `: ${note}` : ". Ask us at the desk for the details."}`,
  custom: ({ name, gym, note }) => `Hi ${name}, ${note ?? "we have some news for you. Please ask at the desk."} – ${gym}`,
};

const hindi: Templates = {
  renewal_reminder: ({ name, gym, endsOn }) =>
    `नमस्ते ${name}, ${gym} में आपकी सदस्यता ${endsOn ? `${endsOn} को` : "जल्द"} समाप्त हो रही है। डेस्क पर नवीनीकरण कराएँ और बिना रुके अभ्यास जारी रखें।`,
  payment_due: ({ name, gym, due }) => `नमस्ते ${name}, ${gym} की सदस्यता के लिए ${due ?? "आपका भुगतान"} अभी बाकी है। आप डेस्क पर भुगतान कर सकते हैं। धन्यवाद!`,
  welcome: ({ name, gym }) => `${gym} में आपका स्वागत है, ${name}! किसी भी मशीन या योजना में मदद के लिए डेस्क पर पूछें।`,
  birthday: ({ name, gym }) => `जन्मदिन की हार्दिक शुभकामनाएँ, ${name}! ${gym} की पूरी टीम की ओर से।`,
  missed_you: ({ name, gym }) => `नमस्ते ${name}, आप कुछ समय से ${gym} नहीं आए। सब ठीक है? हमें आपका इंतज़ार है।`,
  plan_expired: ({ name, gym, endedOn }) =>
    `नमस्ते ${name}, ${gym} में आपकी सदस्यता ${endedOn ? `${endedOn} को ` : ""}समाप्त हो गई है। डेस्क पर आइए, हम इसे फिर शुरू कर देंगे।`,
  offer: ({ name, gym, note }) => `नमस्ते ${name}, ${gym} में आपके लिए एक ऑफ़र है${note ? `: ${note}` : "। जानकारी के लिए डेस्क पर पूछें।"}`,
  custom: ({ name, gym, note }) => `नमस्ते ${name}, ${note ?? "आपके लिए एक सूचना है। कृपया डेस्क पर पूछें।"} – ${gym}`,
};

const hinglish: Templates = {
  renewal_reminder: ({ name, gym, endsOn }) =>
    `Hi ${name}, ${gym} mein aapki membership ${endsOn ? `${endsOn} ko` : "jaldi"} khatam ho rahi hai. Desk par renew karaiye aur training jaari rakhiye.`,
  payment_due: ({ name, gym, due }) => `Hi ${name}, ${gym} ki membership ka ${due ?? "payment"} abhi baaki hai. Aap desk par pay kar sakte hain. Thank you!`,
  welcome: ({ name, gym }) => `${gym} mein aapka swagat hai, ${name}! Machine ya plan mein help chahiye to desk par poochhiye.`,
  birthday: ({ name, gym }) => `Happy birthday, ${name}! ${gym} ki poori team ki taraf se.`,
  missed_you: ({ name, gym }) => `Hi ${name}, aap kuchh din se ${gym} nahin aaye. Sab theek hai? Hum aapka intezaar kar rahe hain.`,
  plan_expired: ({ name, gym, endedOn }) =>
    `Hi ${name}, ${gym} mein aapki membership ${endedOn ? `${endedOn} ko ` : ""}khatam ho gayi hai. Desk par aaiye, hum phir se shuru kar denge.`,
  offer: ({ name, gym, note }) => `Hi ${name}, ${gym} mein aapke liye ek offer hai${note ? `: ${note}` : ". Details desk par poochhiye."}`,
  custom: ({ name, gym, note }) => `Hi ${name}, ${note ?? "aapke liye ek khabar hai. Please desk par poochhiye."} – ${gym}`,
};

export const MESSAGE_TEMPLATES: Record<MessageDraftLanguage, Templates> = { en: english, hi: hindi, hinglish };
