import { IMAGE_EXTENSIONS } from './imageTypes';
import { undoPercentEscapes } from './percentEscapes';

/** What the texts say about pictures, in lower case. */
export interface ReferenceIndex {
  /** The names of image files. */
  readonly names: ReadonlySet<string>;
  /** All texts, for names that can't be told from the words around them. */
  readonly text: string;
}

// A longer extension comes before the one it begins with: "a.tiff" must not be taken for "a.tif".
const EXTENSION = [...IMAGE_EXTENSIONS]
  .sort((a, b) => b.length - a.length)
  .map((extension) => `\\${extension}`)
  .join('|');

/**
 * Finds an extension and looks back from it for the name: once as far as the letters of plain names go, as "src=a.png"
 * names "a.png", and once to the nearest delimiter. Searching forwards would try a long sentence anew from each of its
 * letters. No file system allows names of more than 255.
 */
const NAME_IN_TEXT = new RegExp(
  `(?:${EXTENSION})(?<=([a-z0-9._-]{1,255}))(?<=([^\\s"'()<>[\\]{}|\\\\/,;:*?]{1,255}))`,
  'g',
);

/** A name that `NAME_IN_TEXT` always finds whole. */
const PLAIN_NAME = new RegExp(`^[a-z0-9._-]+(?:${EXTENSION})$`);

/**
 * Prepares `isImageReferenced`. Pictures are written in too many ways to be parsed (Markdown with its escapes, HTML, the
 * JSON of whiteboards), and missing one would delete a picture in use: a name counts wherever it stands.
 */
export function collectReferencedImageNames(texts: Iterable<unknown>): ReferenceIndex {
  const names = new Set<string>();
  let text = '';
  const add = (searched: string) => {
    const lowerCase = searched.toLowerCase();
    for (const [, plainName = '', wholeName = ''] of lowerCase.matchAll(NAME_IN_TEXT)) {
      names.add(plainName).add(wholeName);
    }
    // Appending copies nothing, unlike joining a list.
    text += text === '' ? lowerCase : `\n${lowerCase}`;
  };
  for (const entry of texts) {
    if (typeof entry !== 'string' || entry === '') continue;
    const unescaped = entry.replaceAll('\\', '');
    const decoded = undoPercentEscapes(unescaped);
    add(unescaped);
    if (decoded !== unescaped) add(decoded);
  }
  return { names, text };
}

/** Takes the name of a file without its folder. */
export function isImageReferenced(fileName: string, { names, text }: ReferenceIndex): boolean {
  const name = fileName.toLowerCase();
  return names.has(name) || (!PLAIN_NAME.test(name) && text.includes(name));
}
