import { createHash } from 'node:crypto';
import { findExtension } from './imageTypes';
import { undoPercentEscapes } from './percentEscapes';

interface WhiteboardPicture {
  readonly fileName: string;
  readonly bytes: Buffer;
}

/** The file for a picture that comes as a data URL, or as Base64 text alone. */
export function readWhiteboardPicture(dataURL: string): WhiteboardPicture {
  const start = dataURL.indexOf(',') + 1;
  const payload = dataURL.slice(start);
  const { bytes, extension } = decode(dataURL.slice(0, start).toLowerCase(), payload);
  // Other devices have files of these names too: the digest is that of the text, not that of the bytes.
  const digest = createHash('md5').update(payload).digest('hex');
  return { fileName: `${digest}${extension}`, bytes };
}

function decode(header: string, payload: string) {
  const mimeType = /^data:([^;,]*).*;base64,$/.exec(header)?.[1];
  // Drawings from elsewhere may hold an SVG as plain text, which read as Base64 would be lost.
  if (mimeType === undefined && /^data:image\/svg\+xml[;,]/.test(header)) {
    return { bytes: Buffer.from(undoPercentEscapes(payload)), extension: '.svg' };
  }
  return { bytes: Buffer.from(payload, 'base64'), extension: findExtension(mimeType ?? '') ?? '.png' };
}
