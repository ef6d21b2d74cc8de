import { holdsOnlyFiles } from '../../markdown/paste/copiedFiles';
import { readHtml } from '../../markdown/paste/html/readHtml';

export interface Clipboard {
  readonly text: string;
  readonly html: string;
  /** The language of text that comes from a code editor. */
  readonly codeMode: string;
  readonly image: File | undefined;
  /** What there is instead of any text. */
  readonly files: readonly File[];
}

export function readClipboard(data: DataTransfer): Clipboard {
  return {
    text: data.getData('text/plain'),
    html: readHtml(data),
    codeMode: readMode(data.getData('vscode-editor-data')),
    image: [...data.items].find(({ type }) => type.startsWith('image/'))?.getAsFile() ?? undefined,
    files: holdsOnlyFiles(data) ? [...data.files] : [],
  };
}

function readMode(json: string): string {
  try {
    const mode: unknown = JSON.parse(json).mode;
    return typeof mode === 'string' ? mode : '';
  } catch {
    // Mostly there is none.
    return '';
  }
}
