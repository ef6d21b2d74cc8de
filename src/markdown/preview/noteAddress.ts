import { encodePart } from '../syntax/wikiLinks';

/** Where wiki links lead. Nobody follows the address: the click on it is answered. */
export function noteAddress(target: string, section?: string): string {
  return `#note/${encodePart(target)}${section ? `#${encodePart(section)}` : ''}`;
}
