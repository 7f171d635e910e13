declare module "*.wav" {
  /** What a player takes: a number in the phone's build, an address in a page's. */
  const source: number | string;
  export default source;
}
