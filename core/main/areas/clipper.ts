/*
 * Fills the shared service table with the clip service, the browser extension helpers and the
 * ingress server. The wiring hands over closures for settings, tags and plugin handlers, so each
 * call reads what is in the table at that moment. `wireClipper` needs the note and image services
 * beforehand, because it requires them at once. `startIngress` comes after `wireIngress`; without
 * a server in the table it only renews the extension directory.
 */
import { requireService } from '../../ipc/failures';
import { detectBrowsers, openExtensionsPage } from '../../services/clipper/browserExtension/browsers';
import {
  prepareExtensionDir,
  renewExtensionDir,
} from '../../services/clipper/browserExtension/prepareExtensionDir';
import { ClipService } from '../../services/clipper/ClipService';
import { readClipperSettings } from '../../services/clipper/clipperSettings';
import { IngressService } from '../../services/clipper/ingress/IngressService';
import type { ServiceTable } from '../../services/serviceTable';
import { getUserDataPath } from '../../utils/files/userDataPath';
import { createBroadcast } from '../../utils/windows/broadcast';
import type { Core } from '../Core';
import { createMcpFactory } from './mcpFactory';

const OFFERED_TAGS = 50;

export function wireClipper({ services, shell }: Core): void {
  services.clipService = new ClipService({
    noteService: requireService(services.noteService),
    imageService: requireService(services.imageService),
    todoService: services.todoService,
    aiService: services.aiService,
    getChatService: () => services.aiChatService,
    broadcast: createBroadcast(shell),
    getDefaults: () => readClipperSettings(requireService(services.clipSettingDAO)),
  });
  services.browserExtension = { prepareExtensionDir, detectBrowsers, openExtensionsPage };
}

export function wireIngress({ services, shell }: Core): void {
  services.ingressService = new IngressService({
    version: shell.program.version,
    createMcpServer: createMcpFactory(services),
    resolveHandler: (kind) => services.pluginManager?.resolveIngressHandler(kind) ?? null,
    getTargets: () => readTargets(services),
  });
}

/** After the plugins, which handle what arrives. Never fails. */
export async function startIngress({ services, shell }: Core): Promise<void> {
  // One `try` for both steps: when renewing the directory throws, the server isn't started either.
  try {
    renewExtensionDir(getUserDataPath(), shell.program.version);
    await services.ingressService?.start();
  } catch (error) {
    console.error('[Main] 本地接收服务启动失败:', error);
  }
}

async function readTargets({ clipSettingDAO, tagService }: ServiceTable) {
  const { defaultTags } = readClipperSettings(requireService(clipSettingDAO));
  const popular = await requireService(tagService).getPopularTags(OFFERED_TAGS);
  // A failed answer gives an empty list, so the default tags are still offered.
  return { defaultTags, tags: ((popular.success && popular.data) || []).map(({ name }) => name) };
}
