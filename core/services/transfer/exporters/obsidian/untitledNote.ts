import { stemOf } from '../../../../utils/files/filePaths';

/** What the file of a note without title is called. */
export function nameUntitled(id: number): string {
  return `note-${id}`;
}

/** Whether a file has such a name, which can have got a number. */
export function isNamedUntitled(filePath: string): boolean {
  return /^note-\d+(?:-\d+)?$/.test(stemOf(filePath));
}
