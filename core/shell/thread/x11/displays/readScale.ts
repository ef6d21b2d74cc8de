import type { Connection } from '../Connection';
import { readDesktopSettings } from './desktopSettings';

const NORMAL_DPI = 96;
/** The settings daemon tells dots per inch in fractions. */
const DPI_FRACTION = 1024;

interface Wishes {
  /** The X server's resources, a line for each. */
  readonly resources?: string;
  readonly settings?: ReadonlyMap<string, number>;
  readonly gdkScale?: string;
}

/** How many pixels a unit of the pages is, as the desktop wishes it. */
export async function readScale(connection: Connection): Promise<number> {
  const [resources, settings] = await Promise.all([
    connection.read(connection.root, 'RESOURCE_MANAGER'),
    readDesktopSettings(connection),
  ]);
  return findScale({ resources: resources.toString(), settings, gdkScale: process.env.GDK_SCALE });
}

/** Some desktops say the same in several places, so the largest counts and not the product. */
export function findScale({ resources = '', settings = new Map(), gdkScale }: Wishes): number {
  const wishes = [
    Number(/^Xft\.dpi:\s*([\d.]+)/m.exec(resources)?.[1]) / NORMAL_DPI,
    Number(settings.get('Xft/DPI')) / DPI_FRACTION / NORMAL_DPI,
    Number(settings.get('Gdk/WindowScalingFactor')),
    Number(gdkScale),
  ];
  return Math.max(1, ...wishes.filter(Number.isFinite));
}
