import { type CompoundFile, compoundFileOf } from '../../containers/compoundFile';
import { ENCRYPTED } from '../../limits';
import { escapeLine, showSigns, withMargins } from '../../textUtils';
import type { Converted, WithBudget } from '../../types';
import { countDrawnPictures } from '../countDrawnPictures';
import {
  type PptRecord,
  persistDirectory,
  RT,
  readRecords,
  readTexts,
  recordAt,
  recordsIn,
} from './pptRecords';
import { joinLines, slideSection } from './slideText';

const TEXT_TYPES = { titles: [0, 6], bullets: [1, 5, 7] };
const DOCUMENT = 'PowerPoint Document';
/** In a file that PowerPoint 95 can read as well, the first holds only what that version understands. */
const NEWER_DOCUMENT = `PP97_DUALSTORAGE/${DOCUMENT}`;
const PAGES: readonly number[] = [RT.SLIDE, RT.NOTES, RT.MAIN_MASTER];
/** The other instances list the masters and the notes. */
const SLIDES_INSTANCE = 0;
/** In the stream "Current User". */
const ENCRYPTED_TOKEN = { offset: 12, bytes: Buffer.from('dfc4d1f3', 'hex') } as const;
/** [MS-PPT] HeadersFootersAtom: whether the footer is shown. Its text is one of several. */
const FOOTER = { instance: 2, flagAt: 2, flag: 0x20 } as const;

interface Slide {
  readonly persistId: number;
  title: string;
  readonly lines: string[];
}

/** PowerPoint 97-2003 and WPS: the title and the text of each slide. */
export async function binaryPptToMarkdown(bytes: Uint8Array, { budget }: WithBudget): Promise<Converted> {
  const file = await compoundFileOf(bytes);
  const data = file.stream(NEWER_DOCUMENT) ?? file.stream(DOCUMENT);
  if (!data?.length) throw new Error('不是有效的演示文稿');
  if (isEncrypted(file)) throw new Error(ENCRYPTED);

  const list = findSlideList(data);
  const slides = list ? readSlideList(data, list) : [];
  if (slides.length === 0) throw new Error('演示文稿里没有读到文字');

  budget.skipped += countDrawnPictures(data);
  const directory = persistDirectory(data);
  const sections = slides.map((slide, index) => {
    const lines = [...slide.lines, ...textBoxLines(data, slide, directory.get(slide.persistId))];
    return slideSection(slide.title, index + 1, [joinLines(lines)]);
  });
  const markdown = withMargins(sections.join('\n\n'), { headers: '', footers: readFooters(data) });
  return { markdown: showSigns(markdown) };
}

function isEncrypted(file: CompoundFile): boolean {
  return file.stream('Current User')?.indexOf(ENCRYPTED_TOKEN.bytes) === ENCRYPTED_TOKEN.offset;
}

/** The last one: every incremental save appends the whole list anew and leaves the old one where it was. */
function findSlideList(data: Buffer): PptRecord | undefined {
  const lists: PptRecord[] = [];
  readRecords(data, 0, data.length, (record) => {
    if (record.type === RT.SLIDE_LIST && record.instance === SLIDES_INSTANCE) lists.push(record);
    return record.type !== RT.SLIDE_LIST && !PAGES.includes(record.type);
  });
  return lists.at(-1);
}

/** The list holds the text of the placeholders. */
function readSlideList(data: Buffer, list: PptRecord): Slide[] {
  const slides: Slide[] = [];
  let textType = -1;
  const records = recordsIn(data, list);
  const texts = readTexts(data, records);
  for (const [index, record] of records.entries()) {
    const slide = slides.at(-1);
    if (record.type === RT.SLIDE_PERSIST) {
      slides.push({ persistId: data.readUInt32LE(record.start), title: '', lines: [] });
    } else if (record.type === RT.TEXT_HEADER) {
      textType = data.readUInt32LE(record.start);
    } else if (slide) {
      addText(slide, texts[index] ?? '', textType);
    }
  }
  return slides;
}

function addText(slide: Slide, text: string, textType: number): void {
  if (TEXT_TYPES.titles.includes(textType) && !slide.title) {
    slide.title = text.trim().replace(/\n+/g, ' ');
    return;
  }
  const marker = TEXT_TYPES.bullets.includes(textType) ? '- ' : '';
  for (const line of linesOf(text)) slide.lines.push(marker + escapeLine(line));
}

/** What only the slide's own record holds; it may repeat the text of the placeholders. */
function textBoxLines(data: Buffer, slide: Slide, offset: number | undefined): string[] {
  const container = offset === undefined ? null : recordAt(data, offset);
  if (container?.type !== RT.SLIDE) return [];
  const seen = new Set([slide.title, ...slide.lines.map((line) => line.replace(/^- /, ''))]);
  const lines = readTexts(data, recordsIn(data, container)).flatMap(linesOf);
  // Equal lines of its own stay: they may be the cells of a table.
  return lines.filter((line) => !seen.has(line) && !seen.has(escapeLine(line))).map(escapeLine);
}

/** Those that are shown on slides. */
function readFooters(data: Buffer): string {
  const footers: string[] = [];
  readRecords(data, 0, data.length, (holder) => {
    if (holder.type !== RT.HEADERS_FOOTERS) return holder.type !== RT.NOTES;
    const records = recordsIn(data, holder);
    const settings = records.find(({ type }) => type === RT.HEADERS_FOOTERS_ATOM);
    const text = records.find(({ type, instance }) => type === RT.STRING && instance === FOOTER.instance);
    const isShown = settings && (data[settings.start + FOOTER.flagAt] ?? 0) & FOOTER.flag;
    if (text && isShown) footers.push(data.toString('utf16le', text.start, text.end));
    return false;
  });
  return footers.join('\n');
}

function linesOf(text: string): string[] {
  return text
    .split('\n')
    .map((line) => line.trim())
    .filter(Boolean);
}
