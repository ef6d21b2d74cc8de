import type { HtmlDocument } from 'jsdom';
import { countLetters, HIDDEN } from '../../../../common/markdown/pageParts';
import { readPlayer } from '../../../../common/markdown/players';
import { loadLazyImages, toAbsolute } from '../../clipper/page/settlePage';
import type { HtmlElement } from '../../htmlToMarkdown/dom';
import { FRAME_NAME } from './workbookFrames';

export interface PlacedPage {
  readonly html: string;
  /** Where its pictures and frames are looked for. */
  readonly base: string;
}

/** Answers a page that came with the one that is read, and nothing for any other. */
export type PageFinder = (address: string) => Promise<PlacedPage | undefined>;

/** The folder of a page from the disk. Nothing that begins here leads out of it. */
export const FOLDER = 'folder:///';
/** Marks the box that stands in the place of a frame, and says whether its page is of the same site. */
export const FRAME_BOX = 'data-zezar-frame';
export const OWN_FRAME = `[${FRAME_BOX}="own"]`;

/** How far frames may lie within each other. */
const MOST_LEVELS = 5;
/** How many letters a text has at least, those of links left out. */
const LEAST_LETTERS = 100;
const UNSEEN = `:is(${HIDDEN}, [width="0"], [height="0"])`;

type Parse = (html: string) => Promise<HtmlDocument>;

/** Puts the pages of a page's frames in the place of these: a notice, a mail or a sheet stands there alone. */
export class Frames {
  private readonly shown = new Set<string>();

  constructor(
    private readonly findPage: PageFinder,
    private readonly parse: Parse,
  ) {}

  async fill(document: HtmlDocument, page: PlacedPage, level = 1): Promise<void> {
    for (const frame of Array.from(document.querySelectorAll('iframe, frame'))) {
      const inner = frame.matches(`${UNSEEN}, ${UNSEEN} *`) ? undefined : await this.find(frame, page.base);
      if (!inner) continue;
      const address = addressOf(inner);
      // In an archive, the frame names only a part of it.
      if (/^https?:/i.test(address)) frame.setAttribute('src', address);
      if (frame.nodeName === 'IFRAME' && readPlayer(frame)) continue;

      const content = await this.parse(inner.html);
      if (level < MOST_LEVELS) await this.fill(content, inner, level + 1);
      const box = createBox(document, frame, content, inner.base);
      // In few words, other sites advertise, count or ask to share.
      const isOwn = isSameSite(address, addressOf(page));
      if (!(isText(box) || (isOwn && holdsAnything(box)))) continue;
      box.setAttribute(FRAME_BOX, isOwn ? 'own' : '');
      frame.replaceWith(box);
    }
    const frameset = document.querySelector('frameset');
    if (!frameset) return;
    const body = document.createElement('body');
    body.append(...Array.from(frameset.childNodes));
    frameset.replaceWith(body);
  }

  private async find(frame: HtmlElement, base: string): Promise<PlacedPage | undefined> {
    const html = frame.getAttribute('srcdoc');
    if (html) return { html, base };
    const address = toAbsolute(frame.getAttribute('src')?.trim() ?? '', base);
    // Pages can have each other in their frames.
    if (!address || this.shown.has(address)) return undefined;
    this.shown.add(address);
    return this.findPage(address);
  }
}

/** Whether a frame was there for its text. */
export function isText(box: HtmlElement): boolean {
  return countLetters(box, 'a') >= LEAST_LETTERS;
}

function holdsAnything(box: HtmlElement): boolean {
  return countLetters(box) > 0 || Boolean(box.querySelector('img'));
}

/** By its names, the frame can say that it holds no article. */
function createBox(
  document: HtmlDocument,
  frame: HtmlElement,
  content: HtmlDocument,
  base: string,
): HtmlElement {
  const box = document.createElement('div');
  for (const name of ['id', 'class']) box.setAttribute(name, frame.getAttribute(name) ?? '');
  loadLazyImages(content);
  // Each that is left would cost a window when it moves.
  for (const left of Array.from(content.querySelectorAll('iframe'))) if (!readPlayer(left)) left.remove();
  for (const image of Array.from(content.querySelectorAll('img[src]'))) {
    const source = toAbsolute(image.getAttribute('src') ?? '', base);
    image.setAttribute('src', source.startsWith(FOLDER) ? source.slice(FOLDER.length) : source);
  }
  const name = frame.getAttribute(FRAME_NAME);
  if (name) {
    const heading = document.createElement('h2');
    heading.append(name);
    box.append(heading);
  }
  box.append(...Array.from(content.body?.childNodes ?? []));
  return box;
}

/** What the page was in the web, as browsers note it when they save one. */
function addressOf({ html, base }: PlacedPage): string {
  return /<!-- saved from url=\(\d+\)(\S+)/i.exec(html.slice(0, 2000))?.[1] ?? base;
}

function isSameSite(one: string, other: string): boolean {
  const [first, second] = [one, other].map((address) =>
    URL.canParse(address) ? new URL(address).hostname.split('.').slice(-2).join('.') : '',
  );
  return !first || !second || first === second;
}
