/** Tells texts apart without sending them. It is quick, and no secret: whoever wants to can find two texts with one digest. */
export function textDigest(text: string): string {
  let one = 0x811c9dc5;
  let other = 0x9e3779b9;
  for (let at = 0; at < text.length; at += 1) {
    const unit = text.charCodeAt(at);
    one = Math.imul(one ^ unit, 0x01000193);
    other = Math.imul(((other << 13) | (other >>> 19)) ^ unit, 0x85ebca6b);
  }
  return `${text.length}:${one >>> 0}:${other >>> 0}`;
}
