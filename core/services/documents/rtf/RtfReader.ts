import { CODEPAGES, decodeWith, noteMark, PAGE_SIGN } from '../textUtils';
import { ASIDES, type Aside, CHARACTERS, CHARSETS, RTF_SKIP, SYMBOL_CHARSET } from './controlWords';
import { Story } from './Story';

const CONTROL_WORD = /^([a-z]+)(-?\d+)? ?/i;
const LONGEST_CONTROL_WORD = 39;
/** Since Word 97, and before. */
const DRAWINGS = new Set(['shpinst', 'do']);
/** The first holds a picture for newer readers, and is followed by one for older ones. */
const PICTURES = new Set(['shppict', 'pict', 'object']);
const MARKERS = new Set(['listtext', 'pntext']);
/** Texts that have moved stand in both places. */
const DELETED = new Set(['deleted', 'mvf']);
const CELL_ENDS = new Set(['cell', 'row']);
const TEXT_BOXES = new Set(['shptxt', 'dptxbxtext']);
/** A property with words that are drawn, as LibreOffice saves those in a shape. */
const DRAWN_WORDS = /{\s*\\sn gtextUNICODE}\s*{\s*\\sv ?$/;

/** A drawing that is a picture, not one that only fills it. */
const DRAWN_PICTURE = /{\s*\\sn pib}\s*{\s*\\sv\s*{\s*\\pict ?$/;

/** The field of a page's number, from behind its first word. */
const PAGE_FIELD = /^[^}]*\\fldinst\b[^}]*[\s{](?:PAGE|NUMPAGES|SECTIONPAGES)\b/i;
const LONGEST_FIELD_START = 300;
/** The field of a word with its reading above it, which has no result. */
const READING_FIELD = /^(?:[^}]|}\s*(?={))*?[\s{]EQ \\\\\* jc/i;

interface Group {
  /** Of a drawing, only the text boxes in it count. */
  reads: 'all' | 'boxes' | 'nothing';
  /** How many characters follow a Unicode escape for readers that don't know it. */
  uc: number;
  font?: number;
  isRaised?: boolean;
  isUnderlined?: boolean;
  /** Struck out while changes were tracked, and kept in the file. */
  isDeleted?: boolean;
  isHidden?: boolean;
  /** Of a list's item: its number or its dot. */
  isMarker?: boolean;
  /** Above or below the text of each page. */
  isMargin?: boolean;
  /** What its text belongs to. */
  readonly output: Story;
}

const PLAIN = { isRaised: false, isUnderlined: false, isDeleted: false, isHidden: false } as const;

/** Goes through a file once and collects its text. `source` has one character for each byte. */
export class RtfReader {
  private position = 0;
  private readonly output = new Story();
  private readonly notes: Story[] = [];
  private readonly asides = { comments: new Story(), headers: new Story(), footers: new Story() };
  private group: Group = { reads: 'all', uc: 1, output: this.output };
  private readonly enclosing: Group[] = [];
  /** Escaped bytes wait for each other: two may form one character. */
  private pending: number[] = [];
  private encoding = 'windows-1252';
  /** Of fonts with a character set of their own. Bytes in the others follow the document. */
  private readonly fontEncodings = new Map<number, string>();
  private readonly symbolFonts = new Set<number>();
  private defaultFont = 0;
  private fallbacksLeft = 0;

  constructor(
    private readonly source: string,
    /** Answers what stands in the place of a picture. */
    private readonly leaveOutPicture: () => string,
  ) {}

  read(): string {
    while (this.position < this.source.length) {
      const character = this.source.charAt(this.position++);
      if (character === '{') this.openGroup();
      else if (character === '}') this.closeGroup();
      else if (character === '\\') this.readControl();
      else if (character !== '\r' && character !== '\n' && !this.dropFallback()) this.readPlain(character);
    }
    this.flush();
    return String(this.output);
  }

  /** After reading: the texts of the footnotes and endnotes. */
  readNotes(): string[] {
    return this.notes.map(String);
  }

  /** After reading: the texts that stand beside that of the body, with a sign for each page's number. */
  readAsides(): Record<Aside, string> {
    const { comments, headers, footers } = this.asides;
    return { comments: String(comments), headers: String(headers), footers: String(footers) };
  }

  /** After reading: some groups were never closed, so the end of the file is missing. */
  get isCutOff(): boolean {
    return this.enclosing.length > 0;
  }

  /** The second byte of a character may stand there as the letter that it is in ASCII. */
  private readPlain(character: string): void {
    if (this.pending.length > 0 && endsInHalf(this.findEncoding(), this.pending)) {
      this.pending.push(character.charCodeAt(0));
      this.flush();
    } else {
      this.append(character);
    }
  }

  private openGroup(): void {
    this.enclosing.push(this.group);
    this.group = { ...this.group };
  }

  private closeGroup(): void {
    this.flush();
    this.group = this.enclosing.pop() ?? this.group;
  }

  private readControl(): void {
    const match = CONTROL_WORD.exec(this.source.slice(this.position, this.position + LONGEST_CONTROL_WORD));
    if (match) {
      const [whole, word = '', parameter] = match;
      this.position += whole.length;
      this.followWord(word, parameter === undefined ? undefined : Number(parameter));
      return;
    }
    const symbol = this.source.charAt(this.position++);
    if (symbol === "'") this.readByte();
    else if (symbol === '*') this.skipUnknown();
    else this.append(CHARACTERS.get(symbol));
  }

  /** In the middle of a group, as StarOffice wrote it, the mark concerns only the next word. */
  private skipUnknown(): void {
    if (this.follows(/{\s*\\\*$/) && this.group.reads === 'all') this.group.reads = 'nothing';
  }

  private follows(beginning: RegExp): boolean {
    return beginning.test(this.source.slice(Math.max(0, this.position - 40), this.position));
  }

  private followWord(word: string, parameter: number | undefined): void {
    this.flush();
    const aside = ASIDES.get(word);
    if (word === 'fldinst' && this.startsReading()) this.group.reads = 'all';
    else if (RTF_SKIP.has(word)) this.group.reads = 'nothing';
    else if (MARKERS.has(word)) this.group.isMarker = true;
    else if (PICTURES.has(word)) this.skipPicture();
    else if (word === 'footnote') this.openNote();
    else if (aside) this.openAside(aside);
    else if (word === 'field') this.readField();
    else if (word === 'chpgn' && this.group.isMargin) this.append(PAGE_SIGN);
    else if (DRAWINGS.has(word)) this.openDrawing();
    else if (TEXT_BOXES.has(word) || (word === 'sv' && this.follows(DRAWN_WORDS))) this.openTextBox();
    else if (word === 'ansicpg') this.encoding = CODEPAGES.get(parameter ?? 0) ?? this.encoding;
    else if (word === 'deff') this.defaultFont = parameter ?? 0;
    else if (word === 'f') this.group.font = parameter;
    else if (word === 'plain') this.group = { ...this.group, ...PLAIN, font: undefined };
    else if (DELETED.has(word)) this.group.isDeleted = parameter !== 0;
    else if (word === 'v') this.group.isHidden = parameter !== 0;
    else if (word === 'ul') this.group.isUnderlined = parameter !== 0;
    else if (word === 'ulnone') this.group.isUnderlined = false;
    else if (word === 'super') this.group.isRaised = parameter !== 0;
    else if (word === 'nosupersub') this.group.isRaised = false;
    else if (word === 'fcharset') this.setCharset(parameter ?? 0);
    else if (word === 'uc') this.group.uc = parameter ?? 1;
    else if (word === 'u') this.readUnicode(parameter);
    // The raw bytes of a picture may look like braces.
    else if (word === 'bin') this.position += Math.max(0, parameter ?? 0);
    else if (CELL_ENDS.has(word)) this.endCell(word);
    else this.append(CHARACTERS.get(word));
  }

  /** Without them, what is left of a table's row would run together. */
  private endCell(word: string): void {
    if (this.group.reads === 'all') this.group.output.add(CHARACTERS.get(word) ?? '');
  }

  /** An endnote is one with a mark inside. Some writers put the sign before both that lets old readers skip them. */
  private openNote(): void {
    const outer = this.enclosing.at(-1);
    if (outer?.reads !== 'all') return;
    if (isUnseen(outer)) {
      this.group.reads = 'nothing';
      return;
    }
    const output = new Story();
    outer.output.add(noteMark(this.notes.push(output)));
    this.group = { ...this.group, reads: 'all', isRaised: false, output };
  }

  /** Comments carry the sign for old readers, too. */
  private openAside(kind: Aside): void {
    if (this.enclosing.at(-1)?.reads !== 'all') return;
    const output = this.asides[kind];
    output.add('\n');
    this.group = { ...this.group, ...PLAIN, reads: 'all', isMargin: kind !== 'comments', output };
  }

  /** Above and below the text, the file holds the number of one page. */
  private readField(): void {
    const start = this.source.slice(this.position, this.position + LONGEST_FIELD_START);
    if (!this.group.isMargin || !PAGE_FIELD.test(start)) return;
    this.append(PAGE_SIGN);
    this.group.reads = 'nothing';
  }

  private startsReading(): boolean {
    const start = this.source.slice(this.position, this.position + LONGEST_FIELD_START);
    return this.enclosing.at(-1)?.reads === 'all' && READING_FIELD.test(start);
  }

  /** Some carry the sign for old readers, too. */
  private skipPicture(): void {
    const outer = this.enclosing.at(-1);
    const isShown = outer?.reads === 'all' || (outer?.reads === 'boxes' && this.follows(DRAWN_PICTURE));
    if (isShown && !outer.isMargin && !isUnseen(outer)) outer.output.add(this.leaveOutPicture());
    this.group.reads = 'nothing';
  }

  /** Drawings carry the sign for old readers, too. */
  private openDrawing(): void {
    if (this.enclosing.at(-1)?.reads === 'all') this.group.reads = 'boxes';
  }

  private openTextBox(): void {
    if (this.group.reads !== 'boxes') return;
    const output = this.group.output.addBox();
    this.group = { ...this.group, reads: 'all', isRaised: false, output };
  }

  /** In the list of fonts, each begins with its number. */
  private setCharset(charset: number): void {
    const { font } = this.group;
    if (font === undefined) return;
    const encoding = CHARSETS.get(charset);
    if (encoding) this.fontEncodings.set(font, encoding);
    if (charset === SYMBOL_CHARSET) this.symbolFonts.add(font);
  }

  private findEncoding(): string {
    return this.fontEncodings.get(this.group.font ?? this.defaultFont) ?? this.encoding;
  }

  private readUnicode(code: number | undefined): void {
    if (this.group.reads !== 'all' || code === undefined) return;
    this.append(String.fromCharCode(code < 0 ? code + 0x10000 : code));
    this.fallbacksLeft = this.group.uc;
  }

  private readByte(): void {
    const byte = Number.parseInt(this.source.slice(this.position, this.position + 2), 16);
    this.position += 2;
    if (!this.dropFallback() && this.group.reads === 'all' && !Number.isNaN(byte)) this.pending.push(byte);
  }

  private dropFallback(): boolean {
    if (this.fallbacksLeft <= 0) return false;
    this.fallbacksLeft -= 1;
    return true;
  }

  private append(text: string | undefined): void {
    if (text === undefined || this.group.reads !== 'all') return;
    this.flush();
    this.write(text);
  }

  private write(text: string): void {
    const { output, isRaised, isUnderlined, isMarker } = this.group;
    if (isUnseen(this.group)) return;
    output.add(isMarker && this.isSymbol(text) ? '•' : text, isRaised, isUnderlined);
  }

  /** Which dot it is, only its font knows. Some writers name a Chinese one, in which it is half a character. */
  private isSymbol(text: string): boolean {
    if (!text.trim()) return false;
    return this.symbolFonts.has(this.group.font ?? this.defaultFont) || /[\ufffd\ue000-\uf8ff]/.test(text);
  }

  private flush(): void {
    if (this.pending.length === 0) return;
    const bytes = Uint8Array.from(this.pending);
    const text = decodeWith(this.findEncoding(), bytes);
    // LibreOffice names a Japanese set for its symbol font, and then writes Windows-1252.
    this.write(text.includes('\ufffd') ? decodeWith(this.encoding, bytes) : text);
    this.pending = [];
  }
}

function isUnseen({ isDeleted, isHidden }: Group): boolean {
  return Boolean(isDeleted || isHidden);
}

function endsInHalf(encoding: string, bytes: readonly number[]): boolean {
  const decoder = new TextDecoder(encoding);
  decoder.decode(Uint8Array.from(bytes), { stream: true });
  return decoder.decode() !== '';
}
