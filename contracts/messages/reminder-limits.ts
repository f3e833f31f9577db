/** How many days before a membership ends its reminder may go out. */
export const WHATSAPP_RENEWAL_DAYS_MIN = 0;
export const WHATSAPP_RENEWAL_DAYS_MAX = 30;
