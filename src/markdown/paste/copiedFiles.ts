/** As the browser hands it over. */
export interface Clipboard extends Pick<DataTransfer, 'getData'> {
  readonly files: Iterable<File>;
}

/**
 * The files of a clipboard that holds no words, such as those from a file manager, or a screenshot. Beside words they only
 * show these once more, as spreadsheets do. The names that some file managers add are no words.
 */
export function copiedFiles(clipboard: Clipboard): readonly File[] {
  const files = [...clipboard.files];
  const lines = clipboard.getData('text/plain').split(/[\r\n]+/);
  return lines.every((line) => line.trim() === '' || files.some(({ name }) => isNameOf(name, line)))
    ? files
    : [];
}

/** Browsers copy a picture with its address as HTML. */
export function holdsOnlyFiles(clipboard: Clipboard): boolean {
  return clipboard.getData('text/html').trim() === '' && copiedFiles(clipboard).length > 0;
}

/** By itself, or at the end of a path or a file's address. */
function isNameOf(name: string, line: string): boolean {
  if (/^(?!file:)\w+:\/\//.test(line)) return false;
  const last = line.trim().split(/[\\/]/).at(-1);
  return last === name || (line.startsWith('file:') && last === encodeURI(name));
}
