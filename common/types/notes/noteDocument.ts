import type { NoteRecord } from './note';

/** Notes that a page has prepared for writing to a file that the user chooses. */
export type NoteDocument =
  | { readonly format: 'md'; readonly title?: string; readonly markdown?: string }
  /** `html` is a whole document, with its styles and pictures inside. */
  | { readonly format: 'html' | 'pdf' | 'png'; readonly title?: string; readonly html?: string }
  /** A picture that the page has drawn itself. */
  | { readonly format: 'png'; readonly title?: string; readonly picture: Uint8Array }
  /** One note in several formats, with its attachments, as a ZIP file. */
  | {
      readonly format: 'bundle';
      readonly title?: string;
      readonly markdown?: string;
      readonly html?: string;
      readonly attachments?: readonly DocumentAttachment[];
    }
  /** Several notes as a ZIP file. */
  | {
      readonly format: 'batch';
      readonly title?: string;
      readonly documents: readonly Pick<NoteRecord, 'title' | 'content' | 'note_type'>[];
    };

export interface DocumentAttachment {
  /** The HTML links to it as `zezar-attachment://<id>`. */
  readonly id: number;
  /** `attachments/<file>` or `audio/<file>`. */
  readonly ref: string;
  readonly name?: string;
}

export type NoteDocumentAnswer =
  | {
      readonly success: true;
      readonly filePath: string;
      /** Of a bundle. */
      readonly attachmentCount?: number;
      /** Of a bundle: "" when nothing is missing. */
      readonly warning?: string;
    }
  | { readonly success: false; readonly canceled?: true; readonly error?: string };
