/** All that a backslash makes plain text. */
const ESCAPABLE = '!"#$%&\'()*+,-./:;<=>?@[\\]^_`{|}~';
/** As many characters that no text holds begin here. */
const FIRST_STAND_IN = 0xfdd0;

/** Code keeps its backslashes. */
const ESCAPED = /`[^`\n]+`|\\([!-/:-@[-`{-~])/g;

/** Puts stand-ins in the place of escaped characters, so that nothing takes them for Markdown. */
export function hideEscapedCharacters(markdown: string): string {
  return markdown.replace(ESCAPED, (found, character?: string) =>
    character ? String.fromCharCode(FIRST_STAND_IN + ESCAPABLE.indexOf(character)) : found,
  );
}

/** For words that are no Markdown themselves, such as code and titles. */
export function hideSigns(text: string): string {
  return hideEscapedCharacters(text.replace(/[!-/:-@[-`{-~]/g, '\\$&'));
}

export function showEscapedCharacters(text: string): string {
  return text.replace(/[\ufdd0-\ufdef]/g, (standIn) =>
    ESCAPABLE.charAt(standIn.charCodeAt(0) - FIRST_STAND_IN),
  );
}
