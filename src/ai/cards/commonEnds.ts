import { startOfText } from '../../../common/cutText';

/** How many characters two texts begin and end with alike, never a half of an emoji. */
export function commonEnds(one: string, other: string): readonly [head: number, tail: number] {
  const shorter = Math.min(one.length, other.length);
  let head = 0;
  while (head < shorter && one[head] === other[head]) head++;
  head = startOfText(one, head).length;
  let tail = 0;
  while (head + tail < shorter && one.at(-1 - tail) === other.at(-1 - tail)) tail++;
  if (/^[\udc00-\udfff]/.test(one.slice(one.length - tail))) tail--;
  return [head, tail];
}
