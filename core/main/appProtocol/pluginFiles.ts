/*
 * Serves a file from an enabled plugin's folder. The checks run from the address to the manager,
 * the plugin's state, its folder and finally the file, and each failure throws its own refusal.
 */
import { readFile } from 'node:fs/promises';
import { decodePercent } from '../../../common/markdown/decodePercent';
import type { AppResponse } from '../../shell';
import { getContentType } from '../../shell/contentTypes';
import { isFile } from '../../utils/files/filePaths';
import { realPathInside } from '../../utils/files/realPathInside';
import { fileNotFound, forbidden, Refusal } from './answers';
import { insideFolder } from './insideFolder';

/** What is asked of the plugin manager. */
export interface PluginFiles {
  getPluginStateSnapshot(pluginId: string): { readonly enabled: boolean } | null | undefined;
  getPluginPath(pluginId: string): string | null | undefined;
}

/** `plugin/<plugin id>/<path>`: the files of enabled plugins. */
export async function servePluginFile(
  relativePath: string,
  plugins: PluginFiles | undefined,
): Promise<AppResponse> {
  // Segments are decoded before the folder check below, so `..` written with escapes is judged as
  // `..`.
  const [, pluginId, ...rest] = relativePath.split('/').map(decodePercent);
  // `plugin/on/` leaves one empty segment, which joins to nothing and is refused.
  if (!pluginId || rest.join('/') === '') throw new Refusal(400, 'Bad Request');
  if (!plugins) throw new Refusal(503, 'Plugin manager not ready');
  if (!plugins.getPluginStateSnapshot(pluginId)?.enabled) throw new Refusal(404, 'Plugin disabled');
  const folder = plugins.getPluginPath(pluginId);
  if (!folder) throw new Refusal(404, 'Plugin not found');

  const named = insideFolder(folder, rest.join('/'));
  if (!named) throw forbidden();
  // A link in the folder must not lead a plugin to the user's other files.
  const file = await realPathInside(folder, named);
  // A link that leads out and a missing file both end in the same 404.
  if (!file || !(await isFile(file))) throw fileNotFound();
  return {
    status: 200,
    headers: { 'Content-Type': getContentType(named), 'Cache-Control': 'no-cache' },
    body: await readFile(file),
  };
}
