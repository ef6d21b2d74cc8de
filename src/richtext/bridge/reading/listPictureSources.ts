import { LINE_END, readOutline } from './outline';
import { parseBlock } from './parseBlock';

/** The addresses of the pictures and recordings that the editor shows in a stored text. */
export function listPictureSources(text: string): string[] {
  const { blocks, references } = readOutline(text);
  return blocks
    .flatMap(({ kind, from, to }) =>
      parseBlock(kind, text.slice(from, to).replace(LINE_END, '\n'), references),
    )
    .flatMap((token) => token?.children ?? [])
    .flatMap((token) => (token.type === 'image' ? (token.attrGet('src') ?? []) : []));
}
