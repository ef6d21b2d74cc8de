import type { ExcalidrawProps } from '@excalidraw/excalidraw/types';
import { followLink } from '../markdown/links/openLink';

/** For the drawing component, which would open a link without asking where it leads. */
export const openBoardLink: ExcalidrawProps['onLinkOpen'] = ({ link }, event) => {
  event.preventDefault();
  void followLink(link);
};
