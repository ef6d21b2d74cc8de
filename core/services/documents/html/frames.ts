import type { HtmlDocument } from 'jsdom';
import { countLetters, HIDDEN } from '../../../../common/html/pageParts';
import { loadPictures, toAbsolute } from '../../../../common/html/pictures';
import { readPlayer } from '../../../../common/html/players';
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
/** Marks the box that stands in the place of a frame. */
export const FRAME_BOX = 'data-zezar-frame';

/** How far frames may lie within each other. */
const MOST_LEVELS = 5;
/** How many letters a text has at least, those of links left out. */
const LEAST_LETTERS = 100;
const UNSEEN = `:is(${HIDDEN}, [width="0"], [height="0"])`;
/** Menus are made of these. */
const MENU_PARTS = 'a:not(li *), li:not(li *)';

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
      if (frame.matches(`${UNSEEN}, ${UNSEEN} *`)) continue;
      // The page is worth reading without it.
      const box = await this.read(frame, document, page, level).catch(() => undefined);
      if (box) frame.replaceWith(box);
    }
    const frameset = document.querySelector('frameset');
    if (!frameset) return;
    const body = document.createElement('body');
    body.append(...Array.from(frameset.childNodes));
    frameset.replaceWith(body);
  }

  private async read(
    frame: HtmlElement,
    document: HtmlDocument,
    page: PlacedPage,
    level: number,
  ): Promise<HtmlElement | undefined> {
    const inner = await this.find(frame, page.base);
    if (!inner) return undefined;
    const address = addressOf(inner);
    // In an archive, the frame names only a part of it.
    if (/^https?:/i.test(address)) frame.setAttribute('src', address);
    if (frame.nodeName === 'IFRAME' && readPlayer(frame)) return undefined;

    const content = await this.parse(inner.html);
    if (level < MOST_LEVELS) await this.fill(content, inner, level + 1);
    const box = createBox(document, frame, content, inner.base);
    // Beside a text, other sites advertise or have comments; in few words, they count or ask to share.
    const isWanted = (await isSameSite(address, addressOf(page)))
      ? holdsAnything(box) && !isService(box)
      : isText(box) && !(document.body && isText(document.body, MENU_PARTS));
    return isWanted ? box : undefined;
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

/** Whether a part of a page is there for its text. */
export function isText(part: HtmlElement, others = 'a'): boolean {
  return countLetters(part, others) >= LEAST_LETTERS;
}

function holdsAnything(box: HtmlElement): boolean {
  return countLetters(box) > 0 || Boolean(box.querySelector('img'));
}

/** A site's own frames also have its log-in, and an advertisement: a single picture that leads elsewhere. */
function isService(box: HtmlElement): boolean {
  if (isText(box)) return false;
  const isAdvert = box.querySelectorAll('img').length === 1 && Boolean(box.querySelector('a[href] img'));
  return isAdvert || Boolean(box.querySelector('input[type="password" i]'));
}

/** By its names, the frame can say that it holds no article. */
function createBox(
  document: HtmlDocument,
  frame: HtmlElement,
  content: HtmlDocument,
  base: string,
): HtmlElement {
  const box = document.createElement('div');
  box.setAttribute(FRAME_BOX, '');
  for (const name of ['id', 'class']) box.setAttribute(name, frame.getAttribute(name) ?? '');
  loadPictures(content, { isSaved: true });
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
  // There can be too many for a single call.
  for (const node of Array.from(content.body?.childNodes ?? [])) box.append(node);
  return box;
}

/** What the page was in the web: most browsers note it when they save one, and many pages say it themselves. */
export function addressOf({ html, base }: PlacedPage): string {
  const saved = /<!-- saved from url=\(\d+\)(\S+)/i.exec(html.slice(0, 2000));
  return (saved ?? /<link rel="?canonical"? href="([^"]+)"/i.exec(html))?.[1] ?? base;
}

/** A host without a name of the web's belongs to the user's own network. */
async function isSameSite(...addresses: readonly string[]): Promise<boolean> {
  const { getDomain } = await import('tldts');
  const hosts = addresses.map((address) => (URL.canParse(address) ? new URL(address).hostname : ''));
  const [first, second] = hosts.map((host) => getDomain(host));
  return !first || !second || first === second;
}
