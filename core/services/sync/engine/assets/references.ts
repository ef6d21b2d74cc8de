import { errorMessage } from '../../../../../common/errorMessage';
import { isRecord } from '../../../../../common/isRecord';
import type { NoteType } from '../../../../../common/types/notes/note';
import { linkTarget } from '../../../../utils/linkTarget';
import { undoPercentEscapes } from '../../../images/percentEscapes';
import { findOutsideCode } from '../../../transfer/outsideCode';
import type { EngineLog } from '../EngineLog';

/** Something that names files: a note, or the description of a todo. */
export interface AssetText {
  readonly title: string;
  readonly content: string;
  readonly note_type: NoteType | 'todo';
}

const FRONT_MATTER = /^---[ \t]*\r?\n(?:([\s\S]*?)\r?\n)??---[ \t]*(?:\r?\n|$)/;
const COVER =
  /^[ \t]*(?:cover|thumbnail|banner|image|preview)[ \t]*:[ \t]*['"]?(?:app:\/\/)?(images\/[^'"\r\n]+)['"]?[ \t]*$/gim;
const IMAGE = linkInto('images');
const HTML_IMAGE = /src=['"](?:app:\/\/)?(images\/[^'"]+)['"]/g;
const AUDIO = linkInto('audio');
/** Whatever its label is: that may be empty, or hold brackets or a picture. */
const ATTACHMENT = linkInto('attachments');

/** The title of a link. It lacks its end where it holds a ")". */
const TITLE = /\s(?:"(?:\\.|[^"\\])*"?|'(?:\\.|[^'\\])*'?|\([^)]*)$/;

/** The pictures that a text shows, as paths below the user-data folder and below the remote one. */
export function extractImageReferences(text: string, noteType: string, log?: EngineLog): string[] {
  if (noteType === 'whiteboard') return keepContained(readSceneImages(text, log));
  const frontMatter = FRONT_MATTER.exec(text)?.[1] ?? '';
  return keepContained([...find(frontMatter, COVER), ...findEmbeds(text, IMAGE), ...find(text, HTML_IMAGE)]);
}

/** Recordings and attached files. */
export function extractAttachmentReferences(text: string, noteType: string): string[] {
  if (noteType === 'whiteboard') return [];
  return keepContained([...findEmbeds(text, AUDIO), ...findLinks(text, ATTACHMENT)]);
}

/** The program has stored it. A text from elsewhere, such as a README, brings names of its own, whose files never came along. */
const OWN_FILE = /^(?:images\/(?:whiteboard\/|\d+_[\da-f]{32})|attachments\/[\da-f]{40}|audio\/rec_\d)/;

/** Nobody misses a foreign file, nor one that the text names in its code only, as a pasted manual does. */
export async function isMissed(asset: string, text: AssetText): Promise<boolean> {
  return OWN_FILE.test(asset) && !(await isOnlyInCode(asset, text));
}

async function isOnlyInCode(asset: string, { content, note_type }: AssetText): Promise<boolean> {
  // One missing file keeps other devices from taking in a whole list of todos, wherever it is named.
  if (note_type !== 'markdown') return false;
  const missed = await findOutsideCode(content, (visible) => [
    ...extractImageReferences(visible, note_type),
    ...extractAttachmentReferences(visible, note_type),
  ]);
  return !missed.includes(asset);
}

/** Whether a path names a file inside its folder, however a disk or a server reads it. Addresses drop tabs and line breaks. */
export function isContained(asset: string): boolean {
  const decoded = undoPercentEscapes(asset);
  return !/[\\\p{Cc}]|\/$/u.test(decoded) && !decoded.split('/').some((part) => /^\.\.? *$/.test(part));
}

function find(text: string, pattern: RegExp): string[] {
  return [...text.matchAll(pattern)].map(([, asset = '']) => asset.trim());
}

/** From the end of the label on. The rich-text editor writes targets in angle brackets. */
function linkInto(folder: string): RegExp {
  const start = `(?:app://)?(${folder}/`;
  return new RegExp(String.raw`\]\((?:<${start}[^<>\r\n]+)>|${start}${linkTarget()})\))`, 'g');
}

function findLinks(text: string, pattern: RegExp): string[] {
  return [...text.matchAll(pattern)].map(readTarget);
}

/** The links with a "![" before them in their line. Searching on from each "![" would read a line again and again. */
function findEmbeds(text: string, pattern: RegExp): string[] {
  const links = [...text.matchAll(pattern)];
  const isEmbed = ({ index }: RegExpExecArray, position: number) => {
    const before = text.slice(links[position - 1]?.index, index);
    return before.includes('![', before.lastIndexOf('\n'));
  };
  return links.filter(isEmbed).map(readTarget);
}

function readTarget([, enclosed, bare = '']: RegExpExecArray): string {
  return (enclosed ?? bare.trim().replace(TITLE, '')).trim();
}

function readSceneImages(text: string, log?: EngineLog): string[] {
  try {
    const scene: unknown = JSON.parse(text || '{}');
    const files = isRecord(scene) && isRecord(scene.fileMap) ? Object.values(scene.fileMap) : [];
    const names = files.map((file) => (isRecord(file) ? file.fileName : file));
    return names.filter((name) => typeof name === 'string').map((name) => `images/whiteboard/${name}`);
  } catch (error) {
    log?.info(`[Extract Images] 解析画布内容失败: ${errorMessage(error)}`);
    return [];
  }
}

function keepContained(assets: readonly string[]): string[] {
  return [...new Set(assets)].filter(isContained);
}
