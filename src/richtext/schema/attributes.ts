import type { Attribute } from '@tiptap/core';
import type { Mark, Node } from '@tiptap/pm/model';

/** An attribute that travels through HTML under the given name, and is left out there while it is empty. */
export function htmlAttribute(
  key: string,
  name: string,
  fallback: string | null = '',
): Record<string, Attribute> {
  return {
    [key]: {
      default: fallback,
      parseHTML: (element) => element.getAttribute(name) ?? fallback,
      renderHTML: (attributes) => (attributes[key] ? { [name]: attributes[key] } : {}),
    },
  };
}

/** How the note spelled something. It doesn't travel through HTML. */
export const SPELLING: Attribute = { default: null, rendered: false, parseHTML: () => null };

/** "" for one that isn't set. */
export function textAttribute({ attrs }: Node | Mark, key: string): string {
  return String(attrs[key] ?? '');
}
