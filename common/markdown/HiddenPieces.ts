/** Whole lines that one line of the visible text stands for. */
interface HiddenBlock {
  readonly text: string;
  readonly isTable: boolean;
}

/** Nothing for a line of text. */
export type FindBlock = (line: string) => HiddenBlock | undefined;

/** The parts of a text that a transform must not see. Each leaves a word behind that occurs nowhere in the text. */
export class HiddenPieces {
  private readonly marker: string;
  private readonly pieces: string[] = [];
  private readonly blocks = new Map<string, HiddenBlock>();

  constructor(text: string) {
    let marker = 'VUREZEVODADEZI';
    while (text.includes(marker)) marker += 'X';
    this.marker = marker;
  }

  /** For a part of a line, or one that goes on in the next lines. */
  hideSpan(text: string): string {
    return `${this.marker}${this.pieces.push(text) - 1}END`;
  }

  hideBlock(block: HiddenBlock): string {
    const word = this.hideSpan(block.text);
    this.blocks.set(word, block);
    return word;
  }

  readonly findBlock: FindBlock = (line) => this.blocks.get(line);

  restore(text: string): string {
    return text.replace(
      new RegExp(`${this.marker}(\\d+)END`, 'g'),
      (word, index: string) => this.pieces[Number(index)] ?? word,
    );
  }
}
