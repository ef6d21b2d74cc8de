import { undoPercentEscapes } from '../../images/percentEscapes';

/**
 * For a name out of an index, which anybody with access to the folder can write: it must not lead to the account's other
 * files. Escaped twice, since some servers read an escaped slash as a slash.
 */
export function toFileName(name: string): string {
  const isPlain = !/[/\\\p{Cc}]|^\.\.? *$/u.test(undoPercentEscapes(name));
  return isPlain ? name : Buffer.from(name).toString('hex').replace(/../g, '%25$&');
}
