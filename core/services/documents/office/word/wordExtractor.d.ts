declare module 'word-extractor/lib/word-ole-extractor.js' {
  /** Reads Word 97-2003. The `main` stream holds the text and its looks, the `table` where they lie. */
  export default class WordOleExtractor {
    /** Everything later is found by its place, so a piece keeps its length. */
    protected readonly _pieces: { text: string }[];
    extract(source: object): Promise<{ getBody(options: { filterUnicode: boolean }): string }>;
    protected writePieces(main: Buffer, table: Buffer): void;
    protected writeCharacterProperties(main: Buffer, table: Buffer): void;
  }
}

declare module 'word-extractor/lib/buffer-reader.js' {
  export default class BufferReader {
    constructor(source: Buffer);
  }
}
