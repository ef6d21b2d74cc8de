import { failAsDamaged } from '../../containers/failAsDamaged';
import { descendants } from '../../containers/xml';
import { type ZipView, zipOf } from '../../containers/zip';
import { htmlToMarkdown } from '../../htmlConverter';
import type { Converted, WithBudget } from '../../types';
import { xmlEntry } from '../archiveEntries';

/** The arrow from a note back to its mark. */
const WAY_BACK = /<a href="#[^"]*">↑<\/a>/g;

export async function docxToMarkdown(bytes: Uint8Array, { budget }: WithBudget): Promise<Converted> {
  const zip = await zipOf(bytes);
  const { default: mammoth } = await import('mammoth');
  const convertImage = mammoth.images.imgElement(async (image) => {
    // A picture that is missing, or only linked, does not cost the document.
    const contents = await image.readAsBuffer().catch(() => null);
    return { src: budget.dataUrl(contents, image.contentType) ?? '' };
  });
  const { value } = await mammoth.convertToHtml(asOpenedFile(zip), { convertImage }).catch(failAsDamaged);
  const html = value.replace(WAY_BACK, '');
  const { markdown } = await htmlToMarkdown(html, { budget, preferArticle: false });
  const [title] = descendants(await xmlEntry(zip, 'docProps/core.xml'), 'title');
  return { title: title?.textContent?.trim() ?? '', markdown };
}

/**
 * Given the bytes, the library would unpack them without a limit. It also takes an archive that is open already,
 * though its types know only paths and bytes; an empty path it passes over.
 */
function asOpenedFile(zip: ZipView) {
  async function read(name: string, encoding?: string): Promise<string | Buffer> {
    const contents = encoding ? await zip.text(name) : await zip.read(name);
    if (contents === null) throw new Error(`文档里缺少 ${name}`);
    return contents;
  }
  return { path: '', file: { exists: zip.has, read } };
}
