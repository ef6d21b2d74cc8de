import type { ConvertedDocument } from '../../../common/types/files/externalFile';
import type { ImageBudget } from './textUtils';

export interface DocumentConversionInput {
  readonly buffer: Uint8Array;
  /** With its extension, which helps to tell what it is. */
  readonly name: string;
  /** Where a web page's relative images and the pages of its frames lie. */
  readonly baseDir?: string;
}

export type DocumentConversionResult = ConvertedDocument;

/** Rejects with an error whose message is a sentence for the user. */
export type ConvertDocument = (input: DocumentConversionInput) => Promise<DocumentConversionResult>;

/** What the converter of one format answers. */
export interface Converted {
  readonly markdown: string;
  readonly title?: string;
}

/** What a converter is handed that takes images over. */
export interface WithBudget {
  readonly budget: ImageBudget;
}

/** The one message of the conversion's thread. */
export type WorkerAnswer = { readonly result: DocumentConversionResult } | { readonly error: string };
