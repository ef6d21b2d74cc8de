import { errorMessage } from '../../../../common/errorMessage';
import { Props } from './Props';

/** What the assistant asks to be drawn. One field is set; what it holds is checked when it is rendered. */
export interface CanvasSpec {
  /** A tree of primitives. */
  readonly canvas: unknown;
  readonly mermaid: string | null;
  /** Changes to the elements of an existing whiteboard. */
  readonly patch: unknown;
}

const PARTS = ['canvas', 'mermaid', 'patch'] as const;

/** From the arguments of a tool call; null when they ask for nothing. Throws for bad JSON or two parts. */
export function readCanvasSpec(args?: unknown): CanvasSpec | null {
  const { canvas, mermaid, patch } = new Props(args).values;
  const spec: CanvasSpec = {
    canvas: parseSpecPart(canvas, 'canvas') || null,
    mermaid: (typeof mermaid === 'string' && mermaid.trim()) || null,
    patch: parseSpecPart(patch, 'patch') || null,
  };
  const given = PARTS.filter((part) => spec[part] !== null);
  if (given.length > 1) throw new Error(`canvas、mermaid、patch 一次只能给一种，收到了 ${given.join('、')}`);
  return given.length === 0 ? null : spec;
}

/** Some models send an object as its JSON text. */
function parseSpecPart(value: unknown, name: string): unknown {
  if (value === undefined || value === '') return null;
  if (typeof value === 'object') return value;
  try {
    return JSON.parse(String(value));
  } catch (error) {
    throw new Error(`${name} 不是合法 JSON：${errorMessage(error)}`);
  }
}
