import type { HtmlElement as AnyElement, HtmlNode as AnyNode } from '../../../common/html/dom';

/** A parsed page of the core. Its `parentNode` is named as what it is, which the browser's own types don't allow. */
export interface HtmlNode extends AnyNode {
  readonly parentNode: HtmlElement | null;
  readonly parentElement: HtmlElement | null;
  readonly isConnected: boolean;
  readonly previousSibling: HtmlNode | null;
  readonly nextSibling: HtmlNode | null;
  readonly childNodes: ArrayLike<HtmlNode>;
  readonly firstChild: HtmlNode | null;
}

export interface HtmlElement extends HtmlNode, Omit<AnyElement, keyof HtmlNode> {
  readonly children: ArrayLike<HtmlElement>;
  readonly firstElementChild: HtmlElement | null;
  readonly previousElementSibling: HtmlElement | null;
  readonly nextElementSibling: HtmlElement | null;
  closest(selector: string): HtmlElement | null;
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
