import { PiecedText, showReadings } from '../textUtils';

/** The text of a document, of one of its notes or of a text box. */
export class Story {
  private readonly text = new PiecedText();
  /** Those whose anchor lies in the last line. */
  private readonly boxes: Story[] = [];

  add(piece: string, isRaised = false): void {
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
    if (this.boxes.length > 0) this.add('\n');
    return showReadings(String(this.text));
  }

  private placeBoxes(): void {
    for (const box of this.boxes.splice(0)) this.text.add(`${box}\n`);
  }
}
