import { awaitsImages } from '../../markdown/preview/useCalmOpening';
import { notifyInfo } from '../../ui/notify/notify';
import { prefersReducedMotion } from '../../utils/dom/prefersReducedMotion';
import './sectionFlash.css';

const SEARCH_MS = 1500;
/** How long the text of the note before may stay. */
const LEFTOVER_MS = 250;

/** Who draws the heading may take the event and show the flash itself. */
export const SECTION_FLASH = {
  event: 'zezar:flash-section',
  className: 'wiki-section-flash',
  ms: 1500,
} as const;

const RENDERED = '.markdown-preview, .ProseMirror';

/** Scrolls to a section as soon as the text that holds it is drawn. Only the latest wish counts. */
export class SectionJump {
  private latest = 0;

  constructor(
    private readonly getEditor: () => Element | null,
    private readonly onFound: () => void,
  ) {}

  /** With `isNextNote` the editor is about to show another note: what it shows now may have a section of that name too. */
  readonly jumpToSection = (name: string, isNextNote = false): void => {
    this.latest += 1;
    const request = this.latest;
    const wanted = simplify(name);
    const start = performance.now();
    const leftovers = new Map(isNextNote ? this.findHeadings().map((one) => [one, one.textContent]) : []);

    const search = () => {
      const elapsed = performance.now() - start;
      if (request !== this.latest) return;
      const isLeftover = (heading: Element) =>
        elapsed < LEFTOVER_MS && leftovers.get(heading) === heading.textContent;
      const section = this.findHeadings().find(
        (heading) => simplify(heading.textContent).includes(wanted) && !isLeftover(heading),
      );
      if (section && !awaitsImages()) this.show(section);
      else if (elapsed < SEARCH_MS) requestAnimationFrame(search);
      else if (!section && this.findText()) notifyInfo(`这篇笔记里没有「${name}」这一节`);
    };
    requestAnimationFrame(search);
  };

  cancel(): void {
    this.latest += 1;
  }

  private findHeadings(): Element[] {
    return [...(this.findText()?.querySelectorAll('h1, h2, h3, h4, h5, h6') ?? [])];
  }

  private findText(): Element | null {
    const inEditor = this.getEditor()?.querySelector(`${RENDERED}, [contenteditable="true"]`);
    return inEditor ?? document.querySelector(RENDERED);
  }

  private show(heading: Element): void {
    this.onFound();
    showSection(heading);
  }
}

/** Scrolls a heading or another block to the top, and lights it up for a moment. */
export function showSection(block: Element): void {
  block.scrollIntoView({ behavior: prefersReducedMotion() ? 'auto' : 'smooth', block: 'start' });
  if (!block.dispatchEvent(new Event(SECTION_FLASH.event, { bubbles: true, cancelable: true }))) return;
  block.classList.add(SECTION_FLASH.className);
  setTimeout(() => block.classList.remove(SECTION_FLASH.className), SECTION_FLASH.ms);
}

function simplify(text: string): string {
  return text.replace(/\s+/g, ' ').trim().toLowerCase();
}
