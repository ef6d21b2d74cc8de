import { createBlockParser } from '../../../common/markdown/createBlockParser';
import {
  createProtectCodeAndMath,
  type ProtectCodeAndMath,
} from '../../../common/markdown/protectCodeAndMath';

let protection: Promise<ProtectCodeAndMath> | undefined;

/** Changes a note's text but for its code and formulas, where `[[ -f x ]]` and `a[i](x)` are no links. */
export async function changeOutsideCode(text: string, change: (visible: string) => string): Promise<string> {
  protection ??= loadProtection();
  return (await protection)(text, change);
}

export async function findOutsideCode<Found>(
  text: string,
  find: (visible: string) => readonly Found[],
): Promise<readonly Found[]> {
  let found: readonly Found[] = [];
  await changeOutsideCode(text, (visible) => {
    found = find(visible);
    return '';
  });
  return found;
}

async function loadProtection(): Promise<ProtectCodeAndMath> {
  const { default: MarkdownIt } = await import('markdown-it');
  return createProtectCodeAndMath(createBlockParser(new MarkdownIt()));
}
