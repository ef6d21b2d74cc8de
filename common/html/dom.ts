/** What the browser's elements and those of the core's parser have in common. Pages and the core prepare foreign HTML by it. */
export interface HtmlNode {
  readonly nodeName: string;
  textContent: string | null;
  readonly parentNode: (HtmlNode & Pick<HtmlElement, 'append'>) | null;
  readonly parentElement: HtmlElement | null;
  readonly previousSibling: HtmlNode | null;
  readonly nextSibling: HtmlNode | null;
  readonly firstChild: HtmlNode | null;
}

export interface HtmlElement extends HtmlNode, Root {
  readonly innerHTML: string;
  readonly firstElementChild: HtmlElement | null;
  readonly attributes: ArrayLike<{ readonly name: string; readonly value: string }>;
  readonly previousElementSibling: HtmlElement | null;
  readonly nextElementSibling: HtmlElement | null;
  getAttribute(name: string): string | null;
  hasAttribute(name: string): boolean;
  setAttribute(name: string, value: string): void;
  removeAttribute(name: string): void;
  append(...nodes: (HtmlNode | string)[]): void;
  prepend(...nodes: (HtmlNode | string)[]): void;
  before(...nodes: (HtmlNode | string)[]): void;
  after(...nodes: (HtmlNode | string)[]): void;
  remove(): void;
  matches(selector: string): boolean;
  closest(selector: string): HtmlElement | null;
  replaceWith(...nodes: (HtmlNode | string)[]): void;
}

/** A document, a part of one, or an element. */
export interface Root {
  querySelector(selector: string): HtmlElement | null | undefined;
  querySelectorAll(selector: string): ArrayLike<HtmlElement>;
}

/** What is prepared. Of a document, its `body` has the text. */
export type Page = Root & Pick<HtmlElement, 'textContent' | 'firstChild' | 'firstElementChild'>;

/** Makes the elements that take the place of others. */
export interface Maker {
  createElement(name: string): HtmlElement;
}

/** What a browser shows on lines of its own. */
const BLOCK =
  /^(?:ADDRESS|ARTICLE|ASIDE|BLOCKQUOTE|CENTER|D[DLT]|DETAILS|DIALOG|DIV|FIELDSET|FIGCAPTION|FIGURE|FOOTER|FORM|H[1-6R]|HEADER|LI|MAIN|NAV|OL|P|PRE|SECTION|SUMMARY|TABLE|TBODY|TR|UL)$/;

export function isBlock(node: HtmlNode): node is HtmlElement {
  return BLOCK.test(node.nodeName);
}

export function isElement(node: HtmlNode): node is HtmlElement {
  return 'getAttribute' in node;
}

export function findAll(root: Root, selector: string): HtmlElement[] {
  return Array.from(root.querySelectorAll(selector));
}

/** For what a selector would name in many ways: the core's parser goes through the whole page for each. */
export function filterAll(
  root: Pick<HtmlElement, 'firstElementChild'>,
  test: (element: HtmlElement) => boolean,
): HtmlElement[] {
  const found: HtmlElement[] = [];
  const visit = (parent: Pick<HtmlElement, 'firstElementChild'>) => {
    for (let child = parent.firstElementChild; child; child = child.nextElementSibling) {
      if (test(child)) found.push(child);
      visit(child);
    }
  };
  visit(root);
  return found;
}

/**
 * Its child nodes. The core's parser has a list of them, too, but that follows each change: a part with thousands of others would take
 * minutes. So nothing here uses it.
 */
export function nodesOf<Node extends { readonly nextSibling: Node | null }>(parent: {
  readonly firstChild: Node | null;
}): Node[] {
  const nodes: Node[] = [];
  for (let node = parent.firstChild; node; node = node.nextSibling) nodes.push(node);
  return nodes;
}

export function childrenOf(parent: Pick<HtmlElement, 'firstElementChild'>): HtmlElement[] {
  const children: HtmlElement[] = [];
  for (let child = parent.firstElementChild; child; child = child.nextElementSibling) children.push(child);
  return children;
}

/** Leaves what stands in the box. */
export function unwrap(box: HtmlElement): void {
  for (const node of nodesOf(box)) box.before(node);
  box.remove();
}

export function moveInto(place: HtmlElement, box: HtmlNode): void {
  for (const node of nodesOf(box)) place.append(node);
}

export function classOf(element: HtmlElement): string {
  return element.getAttribute('class') ?? '';
}

export function styleOf(element: HtmlElement): string {
  return element.getAttribute('style') ?? '';
}

/** The first word of what its own style says. The last of several counts. */
export function readStyle(part: HtmlElement, name: string): string {
  // A ".*" before it would go through a picture that stands in the style once for each of its letters.
  const said = styleOf(part).matchAll(new RegExp(`(?<![\\w-])${name}:\\s*([\\w-]+)`, 'gi'));
  return Array.from(said).at(-1)?.[1]?.toLowerCase() ?? '';
}
