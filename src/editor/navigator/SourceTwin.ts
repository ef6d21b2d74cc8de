import type { Place } from '../../markdown/paste/place';
import { measureStretch, NOTE_SEARCH_ACTIVE_HIGHLIGHT, paintHighlight } from './search/searchHighlights';

const COPIED_STYLES = [
  'font-family',
  'font-size',
  'font-weight',
  'line-height',
  'letter-spacing',
  'word-spacing',
  'text-rendering',
  'tab-size',
  'padding',
  'white-space',
  'overflow-wrap',
  'word-break',
];

/**
 * A text area tells nobody where its wrapped lines lie, and shows no selection without the focus. Its twin lies over it
 * with the same text in no colour, to be measured and painted on. It goes when the text area gets the focus.
 */
export class SourceTwin {
  private readonly element = document.createElement('div');
  private readonly text = document.createTextNode('');
  private readonly sizes = new ResizeObserver(() => this.lieOver());

  constructor(readonly area: HTMLTextAreaElement) {
    this.element.ariaHidden = 'true';
    this.element.style.cssText =
      'position: absolute; box-sizing: border-box; overflow: hidden; color: transparent; pointer-events: none';
    this.element.append(this.text);
  }

  /** Selects the place and brings it into sight. The focus stays where it is. */
  show(place: Place): void {
    const { area, element } = this;
    this.mark(place);
    area.setSelectionRange(place.start, place.end);
    const { top, bottom } = measureStretch({ node: this.text, ...place });
    const view = element.getBoundingClientRect();
    const room = view.height / 6;
    if (top >= view.top + room && bottom <= view.bottom - room) return;
    area.scrollTop = element.scrollTop + top - view.top - view.height / 3;
    this.followScroll();
  }

  readonly remove = (): void => {
    this.element.remove();
    this.sizes.disconnect();
    this.area.removeEventListener('scroll', this.followScroll);
    this.area.removeEventListener('focus', this.remove);
  };

  private mark(place: Place): void {
    const { area, element, text } = this;
    // A last empty line counts in a text area.
    if (text.data !== `${area.value}\n`) text.data = `${area.value}\n`;
    if (!element.isConnected) {
      area.after(element);
      this.sizes.observe(area);
      area.addEventListener('scroll', this.followScroll);
      area.addEventListener('focus', this.remove);
    }
    this.lieOver();
    paintHighlight(NOTE_SEARCH_ACTIVE_HIGHLIGHT, [{ node: text, ...place }]);
  }

  private lieOver(): void {
    const { area, element } = this;
    const style = getComputedStyle(area);
    for (const name of COPIED_STYLES) element.style.setProperty(name, style.getPropertyValue(name));
    // Lines break by fractions of a pixel, which `clientWidth` leaves out.
    const scrollbarWidth = area.offsetWidth - area.clientWidth;
    Object.assign(element.style, {
      left: `${area.offsetLeft}px`,
      top: `${area.offsetTop}px`,
      width: `${area.getBoundingClientRect().width - scrollbarWidth}px`,
      height: `${area.clientHeight}px`,
    });
    this.followScroll();
  }

  private readonly followScroll = (): void => {
    this.element.scrollTop = this.area.scrollTop;
  };
}
