import { type FindBlock, HiddenPieces } from './HiddenPieces';
import { hideCodeAndMath } from './hideCodeAndMath';

/** Changes a text but for its code, its formulas and the data of its table blocks. */
export function protectCodeAndMath(
  text: string,
  transform: (visible: string, findBlock: FindBlock) => string,
): string {
  if (!text) return transform(text, () => undefined);
  const hidden = new HiddenPieces(text);
  const visible = hideCodeAndMath(text, hidden);
  return hidden.restore(transform(visible, hidden.findBlock));
}
