/** Where wiki links lead. Nobody follows the address: the click on it is answered. */
export function noteAddress(target: string, section?: string): string {
  return `#note/${encodePart(target)}${section ? `#${encodePart(section)}` : ''}`;
}

/** Half a character, left over from a cut text, can't be encoded. */
function encodePart(text: string): string {
  return encodeURIComponent(text.replace(/\p{Surrogate}/gu, '\ufffd'));
}
