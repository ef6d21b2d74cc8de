import path from 'node:path';
import { readPictureAddress } from '../../../common/chat/pictureAddress';
import type { AppAddresses, AppRequest, AppResponse } from '../../shell';
import { fileNotFound, forbidden, Refusal } from './answers';
import { type PluginFiles, servePluginFile } from './pluginFiles';
import { STORED_PICTURE, serveStoredFile } from './storedFiles';
import { serveRuntimeAsset, serveWidgetDocument, type WidgetCode, type WidgetRuntime } from './widgetFiles';

/** Where the files come from. Services are looked up at each request: the first ones come before they exist. */
export interface AddressSources {
  readonly getUserDataFolder: () => string;
  readonly fetchFile: AppAddresses['fetchFile'];
  readonly getPlugins: () => PluginFiles | undefined;
  readonly getWidgets: () => WidgetCode | undefined;
  readonly readConversationPicture: (name: string) => Buffer | undefined;
  readonly widgetRuntime: WidgetRuntime;
  readonly isDev: boolean;
}

const DEV_ORIGINS = ['http://localhost:5174', 'http://127.0.0.1:5174'];

/** Answers `app://` addresses. Every failure is a status with a short text. */
export function createAppProtocolHandler(
  sources: AddressSources,
): (request: AppRequest) => Promise<AppResponse> {
  return async (request) => {
    try {
      // The `await` matters: without it a rejected promise would leave the `try` before the
      // `catch` could turn it into a response.
      return await answer(request, sources);
    } catch (error) {
      if (error instanceof Refusal) return error.toResponse();
      console.error('[Protocol] 处理请求失败:', error);
      return new Refusal(500, 'Internal Server Error').toResponse();
    }
  };
}

async function answer(request: AppRequest, sources: AddressSources): Promise<AppResponse> {
  const [address = '', query = ''] = split(request.url.replace(/^app:\/\//i, ''), '?');
  // Must come before the route is read: `images/../plugin/on/main.js` is then treated as a plugin
  // file. Backslashes count as separators too.
  const relativePath = path.posix.normalize(address.replaceAll('\\', '/'));
  // After normalization, climbing segments can remain only at the front, so testing the start is
  // enough. Escapes such as `%2e` are still undecoded here and are left to the routes.
  if (relativePath.startsWith('..') || relativePath.startsWith('/')) throw forbidden();

  const [route] = relativePath.split('/');
  if (route === 'widget-runtime') {
    return serveRuntimeAsset(relativePath.slice('widget-runtime/'.length), sources.widgetRuntime);
  }
  if (route === 'widget') {
    const params = new URLSearchParams(query);
    return serveWidgetDocument(relativePath, params, sources.getWidgets(), sources.widgetRuntime);
  }
  if (route === 'plugin') {
    return admitDevelopmentPages(request, await servePluginFile(relativePath, sources.getPlugins()), sources);
  }
  if (route === 'conversation-pictures') {
    // The address is rebuilt from the normalized path, so the query is already gone.
    const picture = readPictureAddress(`app://${relativePath}`);
    const body = picture && sources.readConversationPicture(picture.name);
    if (!body) throw fileNotFound();
    const headers = { ...STORED_PICTURE, 'Content-Type': picture.mimeType };
    return admitDevelopmentPages(request, { status: 200, headers, body }, sources);
  }
  const storage = { userDataFolder: sources.getUserDataFolder(), fetchFile: sources.fetchFile };
  return admitDevelopmentPages(request, await serveStoredFile(relativePath, request, storage), sources);
}

/** In development the pages can come from another origin. */
function admitDevelopmentPages(
  request: AppRequest,
  response: AppResponse,
  { isDev }: AddressSources,
): AppResponse {
  const origin = new Headers(request.headers).get('origin');
  // Origins are compared whole, and the matching one is echoed. `Vary` keeps a cache from reusing
  // that answer for another origin.
  if (!isDev || !origin || !DEV_ORIGINS.includes(origin)) return response;
  return {
    ...response,
    headers: { ...response.headers, 'Access-Control-Allow-Origin': origin, Vary: 'Origin' },
  };
}

function split(text: string, separator: string): readonly [string, string?] {
  // Cuts at the first separator only: `a?b?c` gives `a` and `b?c`, where the built-in `split`
  // would give three parts. Without a separator the second part is absent, and the caller's
  // default applies.
  const index = text.indexOf(separator);
  return index < 0 ? [text] : [text.slice(0, index), text.slice(index + 1)];
}
