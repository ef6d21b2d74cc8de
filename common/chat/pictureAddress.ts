const ADDRESS = /^app:\/\/conversation-pictures\/([0-9a-f]{64})\.(png|jpeg|webp|gif)$/;

/** A picture of a conversation. It is stored once, beside what was said, under a name that follows from its content. */
export function pictureAddress(name: string, kind: string): string {
  return `app://conversation-pictures/${name}.${kind}`;
}

/** Null for all other addresses. */
export function readPictureAddress(address: unknown) {
  const [, name, kind] = (typeof address === 'string' && ADDRESS.exec(address)) || [];
  return name && kind ? { name, mimeType: `image/${kind}` } : null;
}
