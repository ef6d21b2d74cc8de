/*
 * Picks a Content-Type from a file's extension, using one table for plugin files and another for
 * stored files. Scripts, styles and pages appear just in the first, audio just in the second.
 */
import path from 'node:path';

const PLUGIN_TYPES: Readonly<Record<string, string>> = {
  '.js': 'text/javascript; charset=utf-8',
  '.mjs': 'text/javascript; charset=utf-8',
  '.jsx': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.gif': 'image/gif',
  '.webp': 'image/webp',
  '.html': 'text/html; charset=utf-8',
  '.txt': 'text/plain; charset=utf-8',
};

const STORED_TYPES: Readonly<Record<string, string>> = {
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.png': 'image/png',
  '.gif': 'image/gif',
  '.webp': 'image/webp',
  '.svg': 'image/svg+xml',
  '.m4a': 'audio/mp4',
  '.mp3': 'audio/mpeg',
  '.ogg': 'audio/ogg',
  '.wav': 'audio/wav',
  '.aac': 'audio/aac',
  '.opus': 'audio/ogg; codecs=opus',
  '.flac': 'audio/flac',
  '.webm': 'audio/webm',
};

/**
 * The extension is lowercased first, so `A.PNG` gives `image/png`. An extension absent from the
 * chosen table, or none at all, gives `application/octet-stream`: `.html` does so as a stored
 * file.
 */
const find = (types: Readonly<Record<string, string>>, file: string) =>
  types[path.extname(file).toLowerCase()] ?? 'application/octet-stream';

export const pluginFileType = (file: string): string => find(PLUGIN_TYPES, file);
export const storedFileType = (file: string): string => find(STORED_TYPES, file);
