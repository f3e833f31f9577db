import * as v from "valibot";

// What the settings form checks before it sends; no record is built here.

export const razorpayModeSchema = v.picklist(["test", "live"]);

export const razorpayKeyIdSchema = v.pipe(v.string(), v.regex(/^rzp_(?:test|live)_[A-Za-z0-9]{6,40}$/, "invalid Razorpay key id"));

/** Never trimmed: a blank at either end makes it another secret. */
export const razorpaySecretSchema = v.pipe(v.string(), v.regex(/^[!-~]{8,255}$/, "invalid secret"));
