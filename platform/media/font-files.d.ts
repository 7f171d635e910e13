declare module "*.ttf" {
  /** In a page's build. */
  const address: string;
  export default address;
}
