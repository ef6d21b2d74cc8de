import { toDestination } from '../../htmlToMarkdown/destination';

/**
 * Links and formulas are found in a text that isn't escaped yet. Until it is, these signs hold what Markdown would make of them.
 * No text may contain them, says Unicode.
 */
const [WORDS, ADDRESS, FORMULA, END] = ['\ufddc', '\ufddd', '\ufdde', '\ufddf'];
const LINK = new RegExp(`${WORDS}([^${WORDS}${ADDRESS}]*)${ADDRESS}([\\da-f]*)${END}`, 'g');
const FORMULAS_IN_A_ROW = new RegExp(`(?:${FORMULA}[\\da-f]*${END}){2,}`, 'g');
const FORMULA_ALONE = new RegExp(`^${FORMULA}([\\da-f]*)${END}$`, 'gm');
const FORMULA_IN_LINE = new RegExp(`${FORMULA}([\\da-f]*)${END}(?=(\\d)?)`, 'g');

/** An address that stands there for itself is a link already. */
export function holdLink(words: string, address: string | null | undefined): string {
  const isLink =
    /^(?:https?:\/\/|mailto:)/i.test(address ?? '') && words.trim() && !/^https?:\/\//.test(words);
  return isLink ? WORDS + words + ADDRESS + pack(address ?? '') + END : words;
}

/** Code shows its words as they stand. */
export function withoutLinks(text: string): string {
  return text.replace(LINK, '$1');
}

export function holdFormula(tex: string): string {
  return tex && FORMULA + pack(tex) + END;
}

export function showHeldParts(markdown: string): string {
  return (
    markdown
      .replace(LINK, (_link, words: string, address: string) => {
        const [, before = '', text = '', behind = ''] = /^(\s*)(.*?)(\s*)$/s.exec(words) ?? [];
        // It may stand in a table, whose signs are escaped by now.
        const destination = toDestination(unpack(address)).replaceAll('|', '%7C');
        return `${before}[${text}](${destination})${behind}`;
      })
      // Between two of them, the signs of both would begin another one.
      .replace(FORMULAS_IN_A_ROW, (formulas) => formulas.replaceAll(END + FORMULA, pack(' ')))
      .replace(FORMULA_ALONE, (_formula, tex: string) => `$$\n${unpack(tex)}\n$$`)
      .replace(
        FORMULA_IN_LINE,
        (_formula, tex: string, digit?: string) => `$${unpack(tex)}$${digit ? ' ' : ''}`,
      )
  );
}

function pack(text: string): string {
  return Buffer.from(text).toString('hex');
}

function unpack(held: string): string {
  return Buffer.from(held, 'hex').toString();
}
