import type { Connection } from '../Connection';

const NORMAL_DPI = 96;

/** How many pixels a unit of the pages is, as the desktop wishes it: in the X server's resources or the environment. */
export async function readScale(connection: Connection): Promise<number> {
  const resources = await connection.read(connection.root, 'RESOURCE_MANAGER');
  return findScale(resources.toString(), process.env.GDK_SCALE);
}

/** Some desktops say the same in both places, so the larger counts and not the product. */
export function findScale(resources: string, gdkScale: string | undefined): number {
  const dpi = Number(/^Xft\.dpi:\s*([\d.]+)/m.exec(resources)?.[1]);
  return Math.max(1, dpi / NORMAL_DPI || 1, Number(gdkScale) || 1);
}
