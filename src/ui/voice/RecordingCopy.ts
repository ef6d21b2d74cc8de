import { findBridge } from '../../api/bridge';
import { expectSaved } from '../../store/saving/saveOutcome';
import { readBytes } from '../../utils/media/readBytes';
import { recordingName } from './recordingName';

/** What has been recorded so far, on the disk: after a crash it comes back as a note. */
export class RecordingCopy {
  /** Also that of the finished recording, by which the next start knows it again. */
  name?: string;
  private position = 0;
  private unwritten: readonly Blob[] = [];
  private writing?: Promise<void>;

  readonly add = (piece: Blob): void => {
    this.name ??= recordingName(piece.type);
    this.unwritten = [...this.unwritten, piece];
    // What can't be written now goes along with the next piece. The recording itself is still in the page.
    this.writing ??= this.write(this.name)
      .catch((error) => console.warn('录音片段没有写入磁盘:', error))
      .finally(() => {
        this.writing = undefined;
      });
  };

  async drop(): Promise<void> {
    await this.writing;
    if (this.name) await findBridge()?.audio?.dropPieces(this.name);
  }

  private async write(name: string): Promise<void> {
    while (this.unwritten.length > 0) {
      const pieces = this.unwritten;
      const bytes = await readBytes(new Blob([...pieces]));
      expectSaved(await findBridge()?.audio?.keepPiece(name, this.position, bytes));
      this.position += bytes.length;
      this.unwritten = this.unwritten.slice(pieces.length);
    }
  }
}
