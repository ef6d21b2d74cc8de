interface Picture {
  getAttribute(name: string): string | null;
  replaceWith(...nodes: string[]): void;
}

const FACES = ['emoji', 'emote', 'emoticon', 'emotion', 'expression', 'sticker', 'smiley', '//face.']
  .flatMap((name) => ['src', 'class'].map((attribute) => `img[alt][${attribute}*="${name}"]`))
  .join();
/** The face itself, or its name as in "[doge]". */
const TEXT = /^(?:\[[^[\]]{1,10}\]|(?=\P{ASCII})[\p{Emoji}\p{Emoji_Component}]{1,12})$/u;

/** Many sites draw the faces within a text as small pictures. Those of a note stand on lines of their own. */
export function writeFaces(page: { querySelectorAll(selector: string): ArrayLike<Picture> }): void {
  for (const face of Array.from(page.querySelectorAll(FACES))) {
    const text = face.getAttribute('alt')?.trim() ?? '';
    if (TEXT.test(text)) face.replaceWith(text);
  }
}
