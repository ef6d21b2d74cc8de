import { afterEach, expect, it, vi } from 'vitest';
import type { RequestChannel } from '../../../common/bridge';
import type { VaultExportConfig, VaultImportConfig } from '../../../common/types/files/obsidian';
import type { ServiceTable } from '../../services/serviceTable';
import { type Behaviour, createStandIn } from '../../services/testStandIn';
import type { DataImportService } from '../../services/transfer/DataImportService';
import { useTestPages } from '../testPages';
import { registerDataIOHandlers } from './dataIOHandlers';

const services: ServiceTable = {};
const pages = useTestPages(() => registerDataIOHandlers(services));
const { ask } = pages;
afterEach(() => {
  services.dataImportService = undefined;
});

const failure = (error: string) => ({ success: false, error }) as const;
const file = (name: string) => ({ name, extensions: [name], description: name });
const FORMATS = { json: file('json'), txt: file('txt'), md: file('md'), csv: file('csv') };

const IMPORTER: VaultImportConfig = {
  attachmentFolders: ['attachments'],
  imageExtensions: ['.png'],
  convertWikiLinks: true,
  preserveFrontMatter: true,
  followLinks: false,
};
const EXPORTER: VaultExportConfig = {
  attachmentFolder: 'attachments',
  useFrontMatter: true,
  useWikiLinks: true,
  useCategories: true,
  exportImages: true,
  exportWhiteboards: true,
  dateFormat: 'YYYY-MM-DD HH:mm:ss',
};

/** An import whose user cancels every dialog. */
const CANCELLING: Behaviour<DataImportService> = {
  selectFile: () => null,
  exportNotes: async () => failure('用户取消导出'),
  exportSettings: async () => failure('用户取消导出设置'),
  importNotes: async () => failure('用户取消导入'),
  importSettings: async () => failure('用户取消导入设置'),
  importFolder: async () => failure('文件夹中没有支持的文件格式'),
  getSupportedFormats: () => FORMATS,
  getStats: () => ({ supportedFormats: 4, formats: FORMATS }),
  importObsidianVault: async () => failure('用户取消导入仓库'),
  exportToObsidian: async () => failure('用户取消导出仓库'),
  getImporterConfig: (name) => (name === 'obsidian' ? IMPORTER : null),
  getExporterConfig: (name) => (name === 'obsidian' ? EXPORTER : null),
  updateImporterConfig: (name, config) => name === 'obsidian' && config.followLinks === true,
  updateExporterConfig: (name, config) => name === 'obsidian' && config.exportImages === false,
  getAvailableImportersAndExporters: () => ({ importers: [], exporters: [] }),
};

it.each<[RequestChannel, unknown[], unknown]>([
  // Neither of these three answers an envelope.
  ['data:select-file', [], null],
  ['data:get-supported-formats', [], FORMATS],
  ['data:get-stats', [], { supportedFormats: 4, formats: FORMATS }],
  ['data:export-notes', [{ format: 'md' }], failure('用户取消导出')],
  ['data:export-settings', [], failure('用户取消导出设置')],
  ['data:import-notes', [], failure('用户取消导入')],
  ['data:import-settings', [], failure('用户取消导入设置')],
  ['data:import-folder', [], failure('文件夹中没有支持的文件格式')],
  ['data:import-obsidian-vault', [], failure('用户取消导入仓库')],
  ['data:export-to-obsidian', [], failure('用户取消导出仓库')],
  ['data:get-importer-config', ['obsidian'], { success: true, data: IMPORTER }],
  ['data:get-importer-config', ['notes'], { success: true, data: null }],
  ['data:get-exporter-config', ['obsidian'], { success: true, data: EXPORTER }],
  ['data:get-exporter-config', ['notes'], { success: true, data: null }],
  [
    'data:update-importer-config',
    [{ importerName: 'obsidian', config: { followLinks: true } }],
    { success: true, data: true },
  ],
  [
    'data:update-importer-config',
    [{ importerName: 'notes', config: { followLinks: true } }],
    { success: false, data: false },
  ],
  [
    'data:update-exporter-config',
    [{ exporterName: 'obsidian', config: { exportImages: false } }],
    { success: true, data: true },
  ],
  [
    'data:update-exporter-config',
    [{ exporterName: 'notes', config: { exportImages: false } }],
    { success: false, data: false },
  ],
  ['data:get-available-importers-exporters', [], { success: true, data: { importers: [], exporters: [] } }],
])('%s %j answers', async (channel, args, answer) => {
  services.dataImportService = createStandIn(CANCELLING);
  expect(await ask(channel, ...args)).toEqual(answer);
});

it('hands the options on as they come', async () => {
  const importNotes = vi.fn(CANCELLING.importNotes);
  const importObsidianVault = vi.fn(CANCELLING.importObsidianVault);
  services.dataImportService = createStandIn({ ...CANCELLING, importNotes, importObsidianVault });
  await ask('data:import-notes', { filePath: '/a.md' });
  await ask('data:import-obsidian-vault', { folderPath: '/vault' });
  expect(importNotes).toHaveBeenCalledWith({ filePath: '/a.md' });
  expect(importObsidianVault).toHaveBeenCalledWith({ folderPath: '/vault' });
});

it.each<[RequestChannel, string]>([
  ['data:import-obsidian-vault', '导入 Obsidian vault 失败:'],
  ['data:export-to-obsidian', '导出到 Obsidian 失败:'],
  ['data:get-importer-config', '获取导入器配置失败:'],
  ['data:update-importer-config', '更新导入器配置失败:'],
  ['data:get-exporter-config', '获取导出器配置失败:'],
  ['data:update-exporter-config', '更新导出器配置失败:'],
  ['data:get-available-importers-exporters', '获取可用导入导出器失败:'],
])('%s answers what goes wrong, here the missing service', async (channel, log) => {
  expect(await ask(channel, {})).toEqual(failure('服务尚未初始化，请稍后重试'));
  expect(console.error).toHaveBeenCalledWith(log, expect.any(Error));
});

it('fails the other requests without the service', async () => {
  await expect(ask('data:select-file')).rejects.toThrow('服务尚未初始化');
});
