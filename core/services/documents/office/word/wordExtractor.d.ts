declare module 'word-extractor/lib/word-ole-extractor.js' {
  export interface Piece {
    /** Its places in all of the text and in the main stream, where a character takes one or two bytes. */
    readonly startCp: number;
    readonly startFilePos: number;
    readonly bpc: number;
    /** Everything later is found by its place, so this keeps its length. */
    text: string;
  }

  type Read = (options: {
    filterUnicode: boolean;
    includeHeadersAndFooters: boolean;
    includeFooters?: boolean;
    includeBody?: boolean;
  }) => string;

  /** Reads Word 97-2003. The `main` stream holds the text and its looks, the `table` where they lie. */
  export default class WordOleExtractor {
    protected readonly _pieces: Piece[];
    extract(
      source: object,
    ): Promise<
      Record<
        | 'getBody'
        | 'getAnnotations'
        | 'getFootnotes'
        | 'getEndnotes'
        | 'getTextboxes'
        | 'getHeaders'
        | 'getFooters',
        Read
      >
    >;
    protected writePieces(main: Buffer, table: Buffer): void;
    protected writeParagraphProperties(main: Buffer, table: Buffer): void;
    protected writeCharacterProperties(main: Buffer, table: Buffer): void;
  }
}

declare module 'word-extractor/lib/buffer-reader.js' {
  export default class BufferReader {
    constructor(source: Buffer);
  }
}
