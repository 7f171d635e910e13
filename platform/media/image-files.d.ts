declare module "*.png" {
  /** For the `source` of an `Image`. */
  const asset: number;
  export default asset;
}
