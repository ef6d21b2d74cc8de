/*
 * Turns a PowerPoint file into Markdown, one section for each slide that can be read, with the
 * footers gathered behind them all. The presentation's list of ids gives the order, and its
 * relationships give the paths. Each slide is then read shape by shape into a title, blocks and
 * footers. The slides share one picture budget, so they are read one after another.
 */
import { attr, descendants, localName, type XmlElement } from '../../../../utils/xml';
import { type ZipView, zipOf } from '../../containers/zip';
import { escapeLine, holdLink, type ImageBudget, withMargins } from '../../textUtils';
import type { Converted, WithBudget } from '../../types';
import { pictureBlock, xmlEntry } from '../archiveEntries';
import { diagramWords } from '../diagramWords';
import { relationships, webAddresses } from '../relationships';
import { pptxMargin, pptxNotes, pptxShape, pptxTable, ungrouped } from './pptxShapes';
import { slideEntry } from './slideEntry';
import { joinLines, slideSection } from './slideText';

const PRESENTATION = 'ppt/presentation.xml';

export async function pptxToMarkdown(bytes: Uint8Array, { budget }: WithBudget): Promise<Converted> {
  const zip = await zipOf(bytes);
  const sections: string[] = [];
  const footers: string[] = [];
  for (const [index, path] of (await slidePaths(zip)).entries()) {
    const slide = await readSlide(zip, path, budget);
    // The index has already counted this slide, so those behind it keep the numbers they have in
    // the presentation.
    if (!slide) continue;
    sections.push(slideSection(slide.title, index + 1, slide.blocks));
    footers.push(...slide.footers);
  }
  if (sections.length === 0) throw new Error('演示文稿里没有幻灯片');
  return { markdown: withMargins(sections.join('\n\n'), { headers: '', footers: footers.join('\n') }) };
}

/** In the order in which they are shown, which the names of their entries do not tell. */
async function slidePaths(zip: ZipView): Promise<string[]> {
  const presentation = await xmlEntry(zip, PRESENTATION);
  if (!presentation) throw new Error('不是有效的 PowerPoint 文件');
  const related = await relationships(zip, PRESENTATION);
  return descendants(presentation, 'sldId').flatMap(
    (slide) => related.get(attr(slide, 'r:id') ?? attr(slide, 'id') ?? '')?.path ?? [],
  );
}

async function readSlide(zip: ZipView, path: string, budget: ImageBudget) {
  const slide = await slideEntry(zip, path);
  if (!slide) return null;
  const related = await relationships(zip, path);
  const addresses = await webAddresses(zip, path);
  // This changes the text nodes in place, so it must come before the shapes are read below, or the
  // links would be lost.
  for (const run of descendants(slide, 'r')) {
    const address = addresses.get(attr(descendants(run, 'hlinkClick')[0], 'id'));
    for (const text of descendants(run, 't')) text.textContent = holdLink(text.textContent ?? '', address);
  }
  const readPicture = (holder: XmlElement) => {
    const picture = related.get(attr(descendants(holder, 'blip')[0], 'embed') ?? '');
    return picture ? pictureBlock(zip, picture.path, budget) : budget.leaveOut();
  };
  let title = '';
  const blocks: string[] = [];
  const footers: string[] = [];
  for (const element of ungrouped(descendants(slide, 'spTree')[0])) {
    const kind = localName(element);
    if (kind === 'sp') {
      const footer = pptxMargin(element);
      const shape = pptxShape(element);
      // An empty footer still marks a margin shape, hence the test for `undefined`: a slide number
      // must not end up among the blocks. Only the first title with text becomes the heading; a
      // later title or subtitle stays as a block.
      if (footer !== undefined) footers.push(footer);
      else if (shape.isTitle && !title) title = shape.texts.join(' ').replace(/\s*\n\s*/g, ' ');
      else blocks.push(joinLines(shape.lines));
    } else if (kind === 'pic') {
      blocks.push(await readPicture(element));
    } else if (kind === 'graphicFrame') {
      const diagram = related.get(attr(descendants(element, 'relIds')[0], 'dm') ?? '');
      const words = diagram ? diagramWords(await xmlEntry(zip, diagram.path)) : [];
      const text = words.map((line) => `- ${escapeLine(line)}`).join('\n') || pptxTable(element);
      // A chart, or an object of another program, which brings a picture of itself.
      const isDrawn = !text && descendants(element, 'tbl').length === 0;
      // A table without words gives an empty block, which `slideSection` drops, and does not count
      // as a picture.
      blocks.push(isDrawn ? await readPicture(element) : text);
    }
  }
  // The notes come last, behind all shapes of their slide.
  const notes = Array.from(related.values()).find(({ type }) => type.endsWith('notesSlide'));
  if (notes) blocks.push(pptxNotes(await slideEntry(zip, notes.path)));
  return { title, blocks, footers };
}
