/** In characters; what a folder holds beyond them is read again. */
const MOST_KEPT = 30_000_000;

/** Files that are looked at before their turn comes, and mostly read only once for that. */
export class FileTexts {
  private readonly kept = new Map<string, string>();
  private size = 0;

  constructor(private readonly read: (file: string) => Promise<string>) {}

  async peek(file: string): Promise<string> {
    const text = await this.read(file);
    if (this.size + text.length <= MOST_KEPT) {
      this.size += text.length;
      this.kept.set(file, text);
    }
    return text;
  }

  async take(file: string): Promise<string> {
    const text = this.kept.get(file);
    if (text === undefined) return this.read(file);
    this.kept.delete(file);
    this.size -= text.length;
    return text;
  }
}
