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

/** What a single note can be exported as. */
export type ExportFormat = Exclude<NoteDocument['format'], 'batch'>;

interface FormatTexts {
  readonly extension: string;
  /** In the save dialog. */
  readonly name: string;
  /** In the note's menu. */
  readonly label: string;
  readonly hint?: string;
}

/** In the order of the menu. */
export const EXPORT_FORMATS: Readonly<Record<ExportFormat, FormatTexts>> = {
  png: { extension: 'png', name: 'PNG 图片', label: '导出图片 (PNG)' },
  pdf: { extension: 'pdf', name: 'PDF', label: '导出 PDF' },
  bundle: {
    extension: 'zip',
    name: 'Zezar 资料包',
    label: '导出资料包 (.zip)',
    hint: 'PDF、HTML、Markdown 与附件',
  },
  md: { extension: 'md', name: 'Markdown', label: '导出 Markdown (.md)' },
  html: { extension: 'html', name: 'HTML', label: '导出 HTML' },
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
