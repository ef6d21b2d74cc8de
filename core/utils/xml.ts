import type { Document, Element, Node } from '@xmldom/xmldom';

export type { Document as XmlDocument, Element as XmlElement, Node as XmlNode };

type Absent = null | undefined;

/** Every writer chooses prefixes of its own, so the functions below go by local names. */
export async function xmlDocument(text: string): Promise<Document> {
  const { DOMParser } = await import('@xmldom/xmldom');
  // What the parser can get over is no reason to refuse a document; at the rest it throws all the same.
  try {
    return new DOMParser({ onError: () => {} }).parseFromString(text, 'text/xml');
  } catch (error) {
    // Its own message quotes the text.
    throw new Error('The XML cannot be read', { cause: error });
  }
}

export function localName(node: Node): string {
  return withoutPrefix(node.nodeName);
}

export function isXmlElement(node: Node): node is Element {
  return node.nodeType === node.ELEMENT_NODE;
}

export function elementChildren(node: Node | Absent): Element[] {
  const children: Element[] = [];
  for (let child = node?.firstChild; child; child = child.nextSibling) {
    if (isXmlElement(child)) children.push(child);
  }
  return children;
}

/** In the order of the document, without the node itself. */
export function descendants(node: Node | Absent, name: string): Element[] {
  const found: Element[] = [];
  const visit = (parent: Node | Absent) => {
    for (const child of elementChildren(parent)) {
      if (localName(child) === name) found.push(child);
      visit(child);
    }
  };
  visit(node);
  return found;
}

/** The first attribute that has the name, with or without its prefix. */
export function attr(node: Element | Absent, name: string): string | null {
  for (const attribute of node?.attributes ?? []) {
    if (attribute.name === name || withoutPrefix(attribute.name) === name) return attribute.value;
  }
  return null;
}

function withoutPrefix(name: string): string {
  return name.slice(name.lastIndexOf(':') + 1);
}
