/** A bundled binary is imported as its address. */
declare module "*.wasm" {
  const address: string;
  export default address;
}
