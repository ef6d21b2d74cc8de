/*
 * Reads a file from the disk and turns it into what a page shows. Both readers start with
 * loadFile, which checks the size and gathers the facts common to all formats. Formats that can be
 * written back are then decoded here, while documents go through a converter and are never
 * writable. Failures are thrown to the caller.
 */
import { createHash } from 'node:crypto';
import { accessSync, constants, readFileSync, statSync } from 'node:fs';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import { MB } from '../../../common/byteSizes';
import { decodeText } from '../../../common/decodeText';
import type { ExternalDocument, ExternalFile } from '../../../common/types/files/externalFile';
import { type ConvertDocument, MAX_DOCUMENT_BYTES } from '../documents';
import { getFormat } from './fileTypes';
import { parseFrontMatter } from './frontMatter';
import { inlineLocalImages } from './localImages';
import { findLineEnding, toLineFeeds } from './textEncoding';
import { parseWhiteboard } from './whiteboardFile';

const MAX_TEXT_BYTES = 20 * MB;
const MAX_WHITEBOARD_BYTES = 60 * MB;

/**
 * Being conditional, it treats each member of the union by itself; a plain Omit would merge them,
 * and `format` would no longer tell them apart.
 */
type WithoutDraft<File> = File extends ExternalFile ? Omit<File, 'draft' | 'draftError'> : never;

/** A file that can be written back, as it lies on the disk. */
export type EditableFile = WithoutDraft<Exclude<ExternalFile, ExternalDocument>>;

/**
 * Fails as well for a type that the user has switched off, since getFormat then gives null.
 */
export function readEditableFile(file: string): EditableFile {
  const format = getFormat(file);
  if (format === null || format === 'document') throw new Error('不支持的文件格式');

  const { bytes, ...facts } = loadFile(file, format === 'whiteboard' ? MAX_WHITEBOARD_BYTES : MAX_TEXT_BYTES);
  const { text, encoding, isExact } = decodeText(bytes);
  const raw = toLineFeeds(text);
  // The line ending is looked up in `text`, as `raw` has only line feeds left. A text that wasn't
  // decoded exactly can be read but not saved.
  const common = { ...facts, encoding, eol: findLineEnding(text), writable: isExact && isWritable(file) };
  if (format === 'whiteboard') return { ...common, format, whiteboard: parseWhiteboard(raw) };
  if (format === 'text') return { ...common, format, raw, content: raw };

  const { title, tags, created, body } = parseFrontMatter(raw);
  // `raw` keeps the front matter and the image links; `content` has lost the one and carries the
  // images themselves. An empty title falls back to the file's name.
  return {
    ...common,
    format,
    title: title || common.title,
    tags: tags ?? [],
    frontMatterCreated: created,
    raw,
    ...inlineLocalImages(body, path.dirname(file)),
  };
}

export async function readDocument(file: string, convert: ConvertDocument): Promise<ExternalDocument> {
  const { bytes, ...facts } = loadFile(file, MAX_DOCUMENT_BYTES);
  const { title, markdown, sourceType, sourceLabel, skippedImages } = await convert({
    buffer: bytes,
    name: facts.name,
    baseDir: path.dirname(file),
  });
  return {
    ...facts,
    format: 'document',
    title: title || facts.title,
    writable: false,
    raw: markdown,
    content: markdown,
    sourceType,
    sourceLabel,
    skippedImages,
    draft: null,
  };
}

function loadFile(file: string, maxBytes: number) {
  // The size is checked before reading, so a huge file never gets into memory.
  const { size, mtimeMs, birthtimeMs } = statSync(file);
  if (size > maxBytes) {
    throw new Error(`文件过大（${(size / MB).toFixed(1)} MB），最多支持 ${maxBytes / MB} MB`);
  }
  const bytes = readFileSync(file);
  const extension = path.extname(file);
  // A birth time of 0 or less counts as unknown. A copy can be born after its last change; then
  // the earlier time is taken.
  return {
    bytes,
    path: file,
    name: path.basename(file),
    title: path.basename(file, extension),
    ext: extension.toLowerCase(),
    size,
    modifiedAt: mtimeMs,
    createdAt: birthtimeMs > 0 ? Math.min(birthtimeMs, mtimeMs) : mtimeMs,
    revision: getRevision(bytes),
    fileUrl: pathToFileURL(file).href,
  };
}

/** Tells one content from another. */
export function getRevision(bytes: Uint8Array): string {
  // Hashes the bytes, not the text, so a change of encoding or line endings also gives a new
  // revision.
  return createHash('sha256').update(bytes).digest('hex');
}

/**
 * Tells only how things stand now; a later save can still fail.
 */
export function isWritable(file: string): boolean {
  try {
    accessSync(file, constants.W_OK);
    return true;
  } catch {
    return false;
  }
}
