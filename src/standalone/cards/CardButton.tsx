/*
 * Draws an icon in a square button that grows with it, leaving 4 px on each side.
 */
import type { AppIcon } from '../../icons/createAppIcon';
import { CompactIconButton, type CompactIconButtonProps } from '../../ui/CompactIconButton';
import { sxList } from '../../ui/styles/sxList';

interface CardButtonProps extends Omit<CompactIconButtonProps, 'children'> {
  readonly icon: AppIcon;
  /** In px. */
  readonly iconSize?: number;
}

/** A control in the upper strip of a card's window. */
export function CardButton({ icon: Icon, iconSize = 14, sx, ...props }: CardButtonProps) {
  // The default icon of 14 px gives a button of 22 px. The caller's sx comes later in the list and
  // can override this size.
  const side = `${iconSize + 8}px`;
  return (
    <CompactIconButton {...props} sx={[{ width: side, height: side }, ...sxList(sx)]}>
      <Icon style={{ fontSize: iconSize }} />
    </CompactIconButton>
  );
}
