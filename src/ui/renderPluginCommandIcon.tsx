import Avatar from '@mui/material/Avatar';
import type { SvgIconProps } from '@mui/material/SvgIcon';
import { cloneElement, isValidElement, type ReactElement } from 'react';
import { ZezarPluginIcon, ZezarSparkleIcon } from '../icons/appIcons';
import type { AppIcon } from '../icons/createAppIcon';
import { DiceIcon, RocketIcon } from '../icons/pluginIcons';

interface PluginCommandFace {
  readonly commandId?: string;
  readonly title?: string;
  /** A name, the address of an image, or an icon that is ready to be drawn. */
  readonly icon?: unknown;
}

interface IconOptions extends Pick<SvgIconProps, 'fontSize'> {
  /** Of an image, in pixels. */
  readonly size?: number;
}

const ICONS_BY_NAME: ReadonlyMap<string, AppIcon> = new Map([
  ['rocket', RocketIcon],
  ['rocket-launch', RocketIcon],
  ['plugin', ZezarPluginIcon],
  ['extension', ZezarPluginIcon],
  ['sparkles', ZezarSparkleIcon],
  ['ai', ZezarSparkleIcon],
  ['auto-awesome', ZezarSparkleIcon],
  ['dice', DiceIcon],
  ['dice-one', DiceIcon],
  ['dice-1', DiceIcon],
  ['shuffle', DiceIcon],
]);

const IMAGE_ADDRESS = /^(?:https?:\/\/|\/|\.)/;

/** A command whose icon isn't known still gets one: that of all plugins. */
export function renderPluginCommandIcon(
  { commandId, title, icon }: PluginCommandFace,
  { fontSize = 'small', size = 20 }: IconOptions = {},
): ReactElement {
  if (isValidElement<IconOptions>(icon)) return cloneElement(icon, { fontSize });
  const text = typeof icon === 'string' ? icon.trim() : '';
  const Icon = ICONS_BY_NAME.get(text.toLowerCase());
  if (!Icon && IMAGE_ADDRESS.test(text)) {
    return (
      <Avatar
        src={text}
        alt={title || commandId || 'plugin command'}
        sx={{ width: `${size}px`, height: `${size}px` }}
      />
    );
  }
  const Shown = Icon ?? ZezarPluginIcon;
  return <Shown fontSize={fontSize} />;
}
