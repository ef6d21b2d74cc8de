import type { ZipView } from '../../containers/zip';
import { decodeHtml, htmlToMarkdown, mhtToMarkdown } from '../../htmlConverter';
import { sniff } from '../../sniff';
import type { ImageBudget } from '../../textUtils';
import type { Converted } from '../../types';
import { relationships } from '../relationships';

const REFERENCE = /<w:altChunk\s[^>]*?r:id="([^"]*)"[^>]*?(?:\/>|>.*?<\/w:altChunk>)/gs;
/** Around the number of one. No text may contain it, says Unicode. */
const PLACE = '\ufde0';

/**
 * Whole pages inside of a Word file, which Word takes in when it opens the file. Web systems write their reports so, and
 * the library passes over them.
 */
export class InsertedFiles {
  private readonly texts: string[] = [];

  constructor(
    private readonly zip: ZipView,
    private readonly budget: ImageBudget,
    /** For one that is a Word file, too. In that, no further ones are read. */
    private readonly readWord?: (bytes: Uint8Array) => Promise<Converted>,
  ) {}

  /** Leaves a paragraph in the place of each. */
  async take(part: string, name: string): Promise<string> {
    const ids = Array.from(part.matchAll(REFERENCE), ([, id = '']) => id);
    if (ids.length === 0) return part;
    const related = await relationships(this.zip, name);
    const first = this.texts.length;
    for (const id of ids) {
      const bytes = await this.zip.read(related.get(id)?.path ?? '');
      this.texts.push(bytes ? await this.read(bytes).catch(() => this.budget.leaveOut()) : '');
    }
    let index = first;
    return part.replace(REFERENCE, () => `<w:p><w:r><w:t>${PLACE}${index++}${PLACE}</w:t></w:r></w:p>`);
  }

  show(markdown: string): string {
    return markdown.replace(new RegExp(`${PLACE}(\\d+)${PLACE}`, 'g'), (_place, index: string) => {
      return this.texts[Number(index)] ?? '';
    });
  }

  private async read(bytes: Uint8Array): Promise<string> {
    const options = { budget: this.budget, preferArticle: false };
    const kind = await sniff(bytes, '.html');
    if (kind === 'docx' && this.readWord) return (await this.readWord(bytes)).markdown;
    if (kind === 'mht') return (await mhtToMarkdown(bytes, options)).markdown;
    return kind === 'html'
      ? (await htmlToMarkdown(decodeHtml(bytes), options)).markdown
      : this.budget.leaveOut();
  }
}
