/**
 * An empty contract: there is no call to make through it.
 */
export const whatsappRemindersContract = {};
