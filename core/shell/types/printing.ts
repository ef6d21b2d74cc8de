export interface PrintedDocument {
  readonly file: Uint8Array;
  /** That could not be loaded: their places are empty. */
  readonly missingPictures: number;
}

/** Turns documents into files, in a hidden page without the bridge. */
export interface PagePrinter {
  /** A4, with backgrounds and margins of 0.4 inch. */
  toPdf(html: string): Promise<PrintedDocument>;
  /** The whole page, 820 wide and up to 20,000 high. A display with a scale factor above 1 needs more pixels for that. */
  toPng(html: string, scaleFactor?: number): Promise<PrintedDocument>;
}
