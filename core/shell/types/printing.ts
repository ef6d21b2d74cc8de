/** Turns documents into files, in a hidden page without the bridge. */
export interface PagePrinter {
  /** A4, with backgrounds and margins of 0.4 inch. */
  toPdf(html: string): Promise<Uint8Array>;
  /** The whole page, 820 wide and up to 20,000 high. */
  toPng(html: string): Promise<Uint8Array>;
}
