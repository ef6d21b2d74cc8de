import type { Node, Schema } from '@tiptap/pm/model';
import { decodePercent } from '../../../../common/markdown/decodePercent';

const EMBED_ADDRESS = /^app:\/\/(whiteboard|widget)\/([^?#]+)/;

/** Nothing for a link that leads to no whiteboard and no widget. */
export function readEmbed(schema: Schema, href: string, title: string): Node | undefined {
  const [, kind, path] = EMBED_ADDRESS.exec(href) ?? [];
  return path ? schema.node(`${kind}Embed`, { reference: decodePercent(path), title }) : undefined;
}
