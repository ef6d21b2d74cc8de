import type { WhiteboardAppState, WhiteboardElement, WhiteboardImages } from '../notes/whiteboard';

export type ExternalFileFormat = 'markdown' | 'text' | 'whiteboard' | 'document';

/** A kind of file that the program can open from outside. */
export interface ExternalFileType {
  readonly id: string;
  readonly name: string;
  readonly format: ExternalFileFormat;
  /** Without a dot. */
  readonly extensions: readonly string[];
}

export interface ExternalFileTypes {
  readonly types: readonly ExternalFileType[];
  /** Ids of the types that the user wants opened here. */
  readonly enabled: readonly string[];
}

/** A file from outside, read for its window. */
export type ExternalFile = ExternalText | ExternalMarkdown | ExternalWhiteboard | ExternalDocument;

interface ExternalFileBase {
  readonly path: string;
  readonly name: string;
  readonly title: string;
  /** In lower case, with the dot. */
  readonly ext: string;
  /** Bytes. */
  readonly size: number;
  /** Milliseconds since the epoch. */
  readonly modifiedAt: number;
  readonly createdAt: number;
  /** SHA-256 of the bytes, in hexadecimal digits. */
  readonly revision: string;
  readonly fileUrl: string;
}

interface WritableFile extends ExternalFileBase {
  readonly encoding: string;
  readonly eol: '\r\n' | '\n';
  readonly writable: boolean;
  /** Edits that were never saved. */
  readonly draft: StoredExternalDraft | null;
  /** A damaged draft was set aside; the message tells where. */
  readonly draftError?: string;
}

interface ExternalText extends WritableFile {
  readonly format: 'text';
  /** The whole text, with line feeds. */
  readonly raw: string;
  /** What the preview shows. */
  readonly content: string;
}

interface ExternalMarkdown extends WritableFile {
  readonly format: 'markdown';
  readonly raw: string;
  /** Without the front matter, and with local images as data URLs. */
  readonly content: string;
  readonly missingImages: number;
  readonly tags: readonly string[];
  /** The date as it stands in the front matter. */
  readonly frontMatterCreated: string | null;
}

export interface ExternalWhiteboard extends WritableFile {
  readonly format: 'whiteboard';
  readonly whiteboard: ExternalScene;
}

/** Converted to Markdown, for reading only. */
export interface ExternalDocument extends ExternalFileBase {
  readonly format: 'document';
  readonly writable: false;
  readonly raw: string;
  readonly content: string;
  readonly sourceType: string;
  readonly sourceLabel: string;
  /** Images that were left out: too large, or nothing that a page can show. */
  readonly skippedImages: number;
  readonly draft: null;
  readonly draftError?: undefined;
}

/** Such a file holds its pictures itself. */
export interface ExternalScene {
  readonly elements: readonly WhiteboardElement[];
  readonly appState?: Pick<WhiteboardAppState, 'viewBackgroundColor'>;
  readonly files: WhiteboardImages;
}

/** Unsaved edits of a file from outside. */
export type ExternalDraft = {
  /** New for each draft, so that a late save can't remove a newer one. */
  readonly token: string;
  /** The revision that the edits began with. */
  readonly baseRevision: string;
} & (
  | { readonly format: 'markdown' | 'text'; readonly text: string }
  | { readonly format: 'whiteboard'; readonly scene: ExternalScene }
);

export type StoredExternalDraft = ExternalDraft & {
  readonly path: string;
  /** Milliseconds since the epoch. */
  readonly savedAt: number;
};

/** What the file was when the page last read or wrote it; without both, nothing is checked. */
export interface ExternalWriteOptions {
  readonly expectedRevision?: string;
  /** Counts only without a revision. Milliseconds since the epoch. */
  readonly expectedMtime?: number;
  /** The user wants the other program's changes overwritten. */
  readonly force?: boolean;
}

/** Another program changed the file; nothing was written. */
export interface ExternalConflict {
  readonly conflict: true;
  readonly modifiedAt: number;
}

export interface ExternalFileWritten {
  readonly conflict?: undefined;
  readonly modifiedAt: number;
  readonly size: number;
  readonly revision: string;
}

export interface ExternalTextWritten extends ExternalFileWritten {
  readonly encoding: string;
  /** The former encoding, when it had to change. */
  readonly convertedFrom: string | null;
}

export interface ExternalPreview {
  readonly content: string;
  readonly missingImages: number;
}

/** A Markdown file as a note. Its pictures are stored. */
export interface MarkdownImport {
  /** Null when its front matter names none, and "" for a note that the program has exported without one. */
  readonly title: string | null;
  readonly tags: readonly string[] | null;
  /** The date as it stands in the front matter. */
  readonly created: string | null;
  readonly content: string;
  /** Names of the pictures that stay links. */
  readonly missingImages: readonly string[];
  /** Names of the recordings and documents beside the file that the text shows or links to. They stay links, too. */
  readonly otherFiles: readonly string[];
}

/** A document turned into Markdown, with its images inside. */
export interface ConvertedDocument {
  /** "" when the document names none. */
  readonly title: string;
  readonly markdown: string;
  readonly sourceType: string;
  /** The source's kind in a word for the user. */
  readonly sourceLabel: string;
  /** Images that were left out: too large, or nothing that a page can show. */
  readonly skippedImages: number;
}
