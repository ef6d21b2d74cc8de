/** What the core uses of a parsed page. The browser's own types would promise a `window` to every file of the core. */
export interface HtmlNode {
  readonly nodeName: string;
  readonly textContent: string | null;
  readonly parentNode: HtmlElement | null;
  readonly isConnected: boolean;
  readonly previousSibling: HtmlNode | null;
  readonly nextSibling: HtmlNode | null;
  readonly childNodes: ArrayLike<HtmlNode>;
}

export interface HtmlElement extends HtmlNode {
  readonly innerHTML: string;
  readonly children: ArrayLike<HtmlElement>;
  readonly attributes: ArrayLike<{ readonly name: string; readonly value: string }>;
  readonly previousElementSibling: HtmlElement | null;
  readonly nextElementSibling: HtmlElement | null;
  getAttribute(name: string): string | null;
  hasAttribute(name: string): boolean;
  setAttribute(name: string, value: string): void;
  removeAttribute(name: string): void;
  append(...nodes: (HtmlNode | string)[]): void;
  before(...nodes: HtmlNode[]): void;
  remove(): void;
  matches(selector: string): boolean;
  replaceWith(...nodes: (HtmlNode | string)[]): void;
  querySelector(selector: string): HtmlElement | null | undefined;
  querySelectorAll(selector: string): ArrayLike<HtmlElement>;
}

export function isElement(node: object): node is HtmlElement {
  return 'getAttribute' in node;
}

export interface Rule {
  readonly tags: readonly string[];
  /** `content` is the Markdown of the element's children. */
  write(content: string, element: HtmlElement): string;
}
