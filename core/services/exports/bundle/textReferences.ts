import { undoPercentEscapes } from '../../images/percentEscapes';

const START = String.raw`(?:app:/{2,}|\.?/)?`;
const FOLDER = '(?:attachments|audio|images)/';
const PLAIN = String.raw`(?:\\.|\([^\s()]*\)|[^\s\\"'<>()[\]{}|?#])+`;

/**
 * A reference to a stored file: in angle brackets, in quotes, or up to where an address ends in Markdown. Always the
 * whole of it, as `attachments/1` is another file than `attachments/1.pdf`, and no part of a web address.
 */
const REFERENCE = new RegExp(
  [
    `(?<=<)${START}(${FOLDER}[^<>\\n]+)(?=>)`,
    `(?<=")${START}(${FOLDER}[^"\\n]+)(?=")`,
    String.raw`(?<![\p{L}\p{N}_%./-])${START}(${FOLDER}${PLAIN})`,
  ].join('|'),
  'giu',
);

/** The paths of the stored files that a text names, inside the user-data folder. */
export function listReferences(text: string): readonly string[] {
  return [...text.matchAll(REFERENCE)].map(([, angled, quoted, plain]) => toPath(angled ?? quoted ?? plain));
}

/** Lets references lead elsewhere. Those without a new link stay as they are. */
export function replaceReferences(text: string, links: ReadonlyMap<string, string>): string {
  return text.replace(REFERENCE, (reference: string, angled?: string, quoted?: string, plain?: string) => {
    const path = toPath(angled ?? quoted ?? plain);
    return links.get(path) ?? links.get(path.toLowerCase()) ?? reference;
  });
}

/** Editors put backslashes before punctuation, and escapes for blanks and Chinese letters. */
function toPath(written = ''): string {
  return undoPercentEscapes(written.replaceAll('\\', ''));
}
