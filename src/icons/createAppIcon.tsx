import SvgIcon, { type SvgIconProps } from '@mui/material/SvgIcon';
import type { ReactElement, ReactNode } from 'react';

export interface AppIcon {
  (props: SvgIconProps): ReactElement;
  displayName: string;
  /** Buttons, list icons and chips of the kit recognise their own icons by this name. */
  muiName: string;
}

/** An icon of the program: the given shapes on the kit's 24 × 24 grid, in the current text colour. */
export function createAppIcon(displayName: string, content: ReactNode): AppIcon {
  const Icon: AppIcon = (props) => <SvgIcon {...props}>{content}</SvgIcon>;
  Icon.displayName = displayName;
  Icon.muiName = 'SvgIcon';
  return Icon;
}

/** The shapes of an icon: `main` at full strength, `soft` at half. */
export function glyph(main: readonly string[], soft: readonly string[] = []): ReactNode {
  return (
    <>
      {soft.length > 0 && <path d={soft.join('')} fillRule="evenodd" opacity={0.5} />}
      <path d={main.join('')} fillRule="evenodd" />
    </>
  );
}

/** An icon of filled shapes: `main` at full strength, `soft` at half. */
export function filled(displayName: string, main: readonly string[], soft?: readonly string[]): AppIcon {
  return createAppIcon(displayName, glyph(main, soft));
}

/** An icon that is one line drawing. */
export function outlined(displayName: string, path: string, width = 1.8): AppIcon {
  return createAppIcon(
    displayName,
    <path
      d={path}
      fill="none"
      stroke="currentColor"
      strokeWidth={width}
      strokeLinecap="round"
      strokeLinejoin="round"
    />,
  );
}
