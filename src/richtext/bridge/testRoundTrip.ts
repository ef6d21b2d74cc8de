import { getSchema } from '@tiptap/core';
import { createMarkdownRenderer } from '../../markdown/createMarkdownRenderer';
import { prepareMarkdownForEditor } from '../../markdown/normalise/prepareMarkdownForEditor';
import { schemaExtensions } from '../schema/schemaExtensions';
import { LoadedMarkdown } from './LoadedMarkdown';
import { writeMarkdown } from './writeMarkdown';

export const schema = getSchema(schemaExtensions());
const preview = createMarkdownRenderer({ html: true });

/** Every block in its written form, as if the user had touched them all. */
export function rewrite(text: string): string {
  const { doc } = new LoadedMarkdown(schema, text);
  doc.check();
  return writeMarkdown(doc.content);
}

/** What is stored after the paragraph "top" was typed above everything. */
export function typeAtTop(text: string): string {
  const loaded = new LoadedMarkdown(schema, text);
  const { doc } = loaded;
  return loaded.write(doc.copy(doc.content.addToStart(schema.node('paragraph', null, schema.text('top')))));
}

export function previewHtml(text: string): string {
  return preview.render(prepareMarkdownForEditor(text));
}

/** The words, links and pictures of the preview. */
export function shown(text: string) {
  const html = previewHtml(text);
  const list = (pattern: RegExp) => [...html.matchAll(pattern)].map(([, address]) => address);
  return {
    words:
      html
        .replace(/<[^<>]*>|&\w+;/g, ' ')
        .match(/[\p{L}\p{N}]/gu)
        ?.join('') ?? '',
    links: [...new Set(list(/<a [^>]*?href="([^"]*)"/g))],
    pictures: list(/<img [^>]*?src="([^"]*)"/g),
  };
}
