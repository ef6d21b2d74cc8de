// Stands in for the library's published types (see `paths` in tsconfig.json): those bring all of the browser's along.
import type { HtmlElement } from '../../htmlToMarkdown/dom';

export class VirtualConsole {}

export interface ConstructorOptions {
  readonly url?: string;
  readonly virtualConsole?: VirtualConsole;
}

export type HtmlDocument = Pick<
  HtmlElement,
  'querySelector' | 'querySelectorAll' | 'textContent' | 'firstChild' | 'firstElementChild'
> & {
  readonly baseURI: string;
  readonly body: HtmlElement | null;
  readonly documentElement: HtmlElement;
  readonly implementation: { createHTMLDocument(title: string): HtmlDocument };
  createElement(name: string): HtmlElement;
};

export class JSDOM {
  constructor(html: string, options?: ConstructorOptions);
  readonly window: {
    readonly document: HtmlDocument;
    readonly XMLSerializer: new () => { serializeToString(node: object): string };
  };
}
