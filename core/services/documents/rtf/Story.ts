import { PiecedText, showReadings } from '../textUtils';

/** Blanks with a line below them, where a word is to be filled in. */
const GAP = /^(?:[ \t\xa0\u3000]{3,}|\t+)$/;

/** The text of a document, of one of its notes or of a text box. */
export class Story {
  private readonly text = new PiecedText();
  /** Those whose anchor lies in the last line. */
  private readonly boxes: Story[] = [];
  private underlined = '';

  add(piece: string, isRaised = false, isUnderlined = false): void {
    if (isUnderlined && !isRaised && piece !== '\n') {
      this.underlined += piece;
      return;
    }
    this.endUnderlined();
    this.text.add(piece, isRaised);
    if (piece === '\n') this.placeBoxes();
  }

  /** Its text follows the line that is being written, which it would tear apart. */
  addBox(): Story {
    const box = new Story();
    this.boxes.push(box);
    return box;
  }

  toString(): string {
    this.endUnderlined();
    if (this.boxes.length > 0) this.add('\n');
    return showReadings(String(this.text));
  }

  private endUnderlined(): void {
    const text = this.underlined;
    this.underlined = '';
    this.text.add(GAP.test(text) ? text.replaceAll('\t', '____').replace(/\s/g, '_') : text);
  }

  private placeBoxes(): void {
    for (const box of this.boxes.splice(0)) this.text.add(`${box}\n`);
  }
}
