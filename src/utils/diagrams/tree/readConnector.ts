import { Props } from './Props';
import type { CanvasConnector } from './types';

/** A connector of a document or an edge of a graph. */
export function readConnector(link: unknown): CanvasConnector {
  const props = new Props(link);
  return {
    from: props.text('from'),
    to: props.text('to'),
    label: props.text('label'),
    dashed: props.isSet('dashed'),
    tone: props.tone(),
    curve: props.get('curve') === true,
  };
}
