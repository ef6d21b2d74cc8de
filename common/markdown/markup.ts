/** What an element of a page offers, be it the browser's or a parser's. */
export interface Markup {
  readonly nodeName: string;
  readonly textContent: string | null;
  readonly previousSibling: object | null;
  readonly parentNode: Markup | null;
  readonly childNodes: ArrayLike<Markup>;
}

/** Whether an element of this name stands somewhere in the node. */
export function holdsElement({ childNodes }: Markup, name: string): boolean {
  return Array.from(childNodes).some((child) => isElement(child, name) || holdsElement(child, name));
}

export function isElement(node: Markup, name: string): boolean {
  return node.nodeName.toUpperCase() === name;
}
