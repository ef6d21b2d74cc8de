import type { ComponentProps } from 'react';
import { renderMathToMathml } from '../../../markdown/renderMathToMathml';

interface FormulaProps extends ComponentProps<'span'> {
  readonly latex: string;
  readonly isBlock: boolean;
}

export function Formula({ latex, isBlock, ...props }: FormulaProps) {
  // biome-ignore lint/security/noDangerouslySetInnerHtml: the typesetter escapes the source and trusts no command in it
  return <span {...props} dangerouslySetInnerHTML={{ __html: renderMathToMathml(latex, isBlock) }} />;
}
