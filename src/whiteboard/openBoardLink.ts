import type { ExcalidrawProps } from '@excalidraw/excalidraw/types';
import { followLink } from '../markdown/links/openLink';
import type { DrawingComponent } from '../utils/whiteboards/drawingComponent';
import type { DrawingApi } from './scene/componentScene';

type OpenedLink = Parameters<NonNullable<ExcalidrawProps['onLinkOpen']>>;

/** For the drawing component, which would open a link without asking where it leads. */
export function openBoardLink(
  { isElementLink }: DrawingComponent,
  api: DrawingApi | undefined,
  [{ link }, event]: OpenedLink,
): void {
  event.preventDefault();
  // One to a shape is the address of this page, which nobody else can open.
  if (link && isElementLink(link)) api?.scrollToContent(link);
  else void followLink(link);
}
