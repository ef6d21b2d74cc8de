const BOX = /^\s*(?:([☑☒✓✔✅]\ufe0f?|\\?\[[xX]\\?\](?=\s))|[☐□◻⬜]\ufe0f?|\\?\[ ?\\?\](?=\s))\s*(?=\S)/u;

/** The box of a task, as other programs write it before its words. */
export function readBox(text: string): { readonly length: number; readonly isTicked: boolean } | undefined {
  const [box, ticked] = BOX.exec(text) ?? [];
  return box === undefined ? undefined : { length: box.length, isTicked: ticked !== undefined };
}
