import type { CSSObject } from '@mui/material/styles';
import { prefersReducedMotion } from '../../utils/dom/prefersReducedMotion';

export const MODEL_SECTION = 'ai-settings-model';
export const WEB_SECTION = 'ai-settings-web';

/** For a section that links lead to. */
export const anchorSx: CSSObject = { scrollMarginTop: '16px' };

export const formCardSx: CSSObject = {
  display: 'grid',
  gridTemplateColumns: 'minmax(0, 1fr)',
  gap: '16px',
  marginTop: '12px',
  paddingTop: '20px',
};

export function goToSection(id: string): void {
  const behavior = prefersReducedMotion() ? 'auto' : 'smooth';
  document.getElementById(id)?.scrollIntoView({ behavior, block: 'start' });
}

/** What has no effect just now stays in its place. */
export function fadedSx(isFaded: boolean, opacity = 0.45): CSSObject {
  return { opacity: isFaded ? opacity : 1, transition: 'opacity 160ms ease' };
}
