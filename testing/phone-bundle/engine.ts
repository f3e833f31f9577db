/** Everything below was loaded before; from here on the process has the globals of a phone's script engine alone. */

/** What the phones' engine lacks of the language, although the types accept it. */
const LACKING = ["Atomics", "SharedArrayBuffer", "WebAssembly"];
const LACKING_INTL = ["DisplayNames", "DurationFormat", "ListFormat", "Locale", "PluralRules", "RelativeTimeFormat", "Segmenter", "supportedValuesOf"];

const LANGUAGE = new Set([
  ..."Object Function Array Number Boolean String Symbol BigInt Date Promise RegExp Error AggregateError EvalError RangeError".split(" "),
  ..."ReferenceError SyntaxError TypeError URIError JSON Math Intl Map Set WeakMap WeakSet WeakRef FinalizationRegistry Proxy Reflect".split(" "),
  ..."ArrayBuffer DataView Int8Array Uint8Array Uint8ClampedArray Int16Array Uint16Array Int32Array Uint32Array Float32Array".split(" "),
  ..."Float64Array BigInt64Array BigUint64Array decodeURI decodeURIComponent encodeURI encodeURIComponent escape unescape eval".split(" "),
  // Without its methods, which the phones lack: this machine's database makes its rows with it.
  "Iterator",
  ..."globalThis Infinity NaN undefined isFinite isNaN parseFloat parseInt".split(" "),
  // The engine brings the encoders along; the timers come from the application's native side.
  ..."TextEncoder TextDecoder atob btoa setTimeout clearTimeout setInterval clearInterval".split(" "),
]);

// biome-ignore lint/suspicious/noExplicitAny: a global object has no type that holds both engines
type Globals = Record<string, any>;

export function enterPhoneEngine(platform: "android" | "ios", host: Globals): void {
  const globals = globalThis as Globals;
  for (const name of Object.getOwnPropertyNames(globals)) if (!LANGUAGE.has(name) || LACKING.includes(name)) delete globals[name];
  for (const name of LACKING_INTL) delete (Intl as Globals)[name];
  for (const name of Object.getOwnPropertyNames(globals.Iterator.prototype)) if (name !== "constructor") delete globals.Iterator.prototype[name];
  delete (Array as Globals).fromAsync;
  delete (Array.prototype as Globals).toSorted;
  if (platform === "android") Intl.NumberFormat = withoutShortCurrencies(Intl.NumberFormat);
  Object.assign(globals, host);
}

/** Android's formats take the short form of a currency and write the long one. */
function withoutShortCurrencies(Engine: typeof Intl.NumberFormat): typeof Intl.NumberFormat {
  return new Proxy(Engine, {
    construct: (target, [locale, options]) => new target(locale, options?.style === "currency" ? { ...options, notation: "standard" } : options),
  });
}
