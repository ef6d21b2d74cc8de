import { hideEscapedCharacters, hideSigns, showEscapedCharacters } from './escapedCharacters';
import { LOOK_NAMES, LOOKS, replaceLooks } from './looks';
import { type PairedMarks, removePairedMarks } from './pairedMarks';

const HIGHLIGHT: PairedMarks = { opening: /==(?:\{[^{}]*\}|(?=\S))/g, closing: /(?<=\S)==/g };
const BOLD: PairedMarks = { opening: /\*\*(?=\S)/g, closing: /(?<=\S)\*\*/g };
/** Underscores within a word are its own, as in "合同_终稿_2", and longer lines are blanks to fill in. */
const BOLD_UNDERSCORES: PairedMarks = {
  opening: /(?<![\p{L}\p{N}_])__(?=[^\s_])/gu,
  closing: /(?<=[^\s_])__(?![\p{L}\p{N}_])/gu,
};
const STRIKETHROUGH: PairedMarks = { opening: /~~(?=\S)/g, closing: /(?<=\S)~~/g };
const ITALIC =
  /(?<![\w*])\*(?=\S)([^*\n]*?\S)\*(?![\w*])|(?<![\p{L}\p{N}_])_(?=[^\s_])([^_\n]*?[^\s_])_(?![\p{L}\p{N}_])/gu;

const CODE = /`([^`\n]+)`/g;

/**
 * What a line says where words have no look, as in the name of a todo. Underscores are a part of names there, as in
 * "__init__.py".
 */
export function readWords(line: string): string {
  const text = hideEscapedCharacters(line)
    .replace(CODE, (_span, code: string) => hideSigns(code))
    .replaceAll('_', hideSigns('_'));
  return showEscapedCharacters(removeMarks(text));
}

/** The words without the marks that make them bold, coloured and the like. Escaped signs and code must be hidden. */
export function removeMarks(text: string): string {
  const undressed = LOOK_NAMES.reduce((rest, name) => {
    if (rest.search(LOOKS[name].closer) < 0) return rest;
    const undress = (part: string) => replaceLooks(part, [name], (_name, words) => words);
    // Marks find each other in their line first: what was another item or paragraph in the note can stand in the next.
    return rest.replace(/.+/g, undress).split('\n\n').map(undress).join('\n\n');
  }, text);
  const withoutBold = [HIGHLIGHT, BOLD, BOLD_UNDERSCORES].reduce(removePairedMarks, undressed);
  return removePairedMarks(withoutBold.replace(ITALIC, '$1$2'), STRIKETHROUGH);
}
