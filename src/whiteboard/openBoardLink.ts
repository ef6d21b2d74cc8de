import type { ExcalidrawProps } from '@excalidraw/excalidraw/types';
import { openLink } from '../markdown/links/openLink';

export function openBoardLink(link: string | null): void {
  openLink(link).catch((error) => console.error('打开白板链接失败:', error));
}

/** For the drawing component, which would open a link without asking where it leads. */
export const followLink: ExcalidrawProps['onLinkOpen'] = ({ link }, event) => {
  event.preventDefault();
  openBoardLink(link);
};
