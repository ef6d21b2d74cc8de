import { isRecord } from '../../../../common/isRecord';
import { Props } from './Props';

/** Models like to leave out the `props` around the fields of a node. */
export function gatherFields(document: unknown): unknown {
  // A card alone has its title inside.
  if (!isRecord(document) || !Array.isArray(document.children)) return gatherNode(document);
  // The title stands above everything, also where the outermost container is the document itself.
  const { title, ...tree } = document;
  return { ...new Props(gatherNode(tree)).values, title };
}

function gatherNode(described: unknown): unknown {
  if (!isRecord(described)) return described;
  const { type, props, children, connectors, ...loose } = described;
  const inner = Array.isArray(children) ? children.map(gatherNode) : children;
  // What has no type is the document, whose `layout` describes it.
  return type
    ? { type, props: { ...loose, ...new Props(props).values }, children: inner, connectors }
    : { ...described, children: inner };
}
