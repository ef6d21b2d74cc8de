import { isRecord } from '../../../../common/isRecord';
import { Props } from './Props';

/** Models like to leave out the `props` around the fields of a node. */
export function gatherFields(described: unknown): unknown {
  if (!isRecord(described)) return described;
  const { type, props, children, connectors, ...loose } = described;
  const inner = Array.isArray(children) ? children.map(gatherFields) : children;
  // What has no type is the document, whose `layout` describes it.
  return type
    ? { type, props: { ...loose, ...new Props(props).values }, children: inner, connectors }
    : { ...described, children: inner };
}
