/** A tick is no format, and neither is the place of an item below another one that stays. */
const LINE_PREFIXES = /^(?:[ \t]*(?:#{1,6} |> ?|[-*+] (?!\[[ xX]\] )))*(?:[ \t]*\d+[.)] )?/gm;
/** A task draws a plain line below it into itself. */
const TASK_ABOVE = /^([ \t]*[-*+] \[[ xX]\] .*\n)(?=[^\s|>#*+-])/gm;
/** What holds signs that mark nothing: the address of a link, a formula, an escaped sign. */
const KEPT = /\]\((?:<[^>\n]*>|[^\s()]|\([^\s()]*\))*\)|https?:\/\/[^\s*`)]+|\$[^$\n]+\$|\\./;
const CODE = /(?<ticks>`+)(?<code>[^\n]*?[^`\n])\k<ticks>(?!`)/;
/**
 * In pairs, which touch the words between them. Between digits a star multiplies, and behind a letter other signs belong to it:
 * "50*40*30", "C++", "a==b".
 */
const MARKED =
  /(?<mark>\*\*|(?<![\w*])\*(?![\d*])|(?<!\w)(?:~~|==|\+\+))(?<!\d\*\*(?=\d))(?=\S)(?<words>[^\n]*?\S)(?!(?<=\*)\*(?!\*))\k<mark>(?!\*)/;
const PIECES = new RegExp([KEPT, CODE, MARKED].map(({ source }) => source).join('|'), 'g');

/** The selected text without marks, and its lines as plain ones. */
export function clearMarkdownFormat(selected: string): string {
  // Prefixes first, because a star may be either.
  return clearMarks(selected.replace(LINE_PREFIXES, '').replace(TASK_ABOVE, '$1\n'));
}

function clearMarks(text: string): string {
  return text.replace(PIECES, (piece, ...found) => {
    const { code, words }: Record<string, string | undefined> = found.at(-1);
    return code ?? (words === undefined ? piece : clearMarks(words));
  });
}
