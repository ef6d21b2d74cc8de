/*
 * Wraps the calls to the core about vaults so that a rejected request becomes a value. Callers
 * test success and then find either data or an error text, with no try of their own. The request
 * has already been made when settle receives it; settle only waits for its end.
 */
import { errorMessage } from '../../../../common/errorMessage';
import type {
  VaultExportConfig,
  VaultExportOptions,
  VaultImportConfig,
  VaultImportOptions,
} from '../../../../common/types/files/obsidian';
import { invokeChannel } from '../../../api/bridge';

export type Outcome<Data = unknown> =
  { readonly success: true; readonly data: Data } | { readonly success: false; readonly error: string };

export const importObsidianVaultApi = (options: VaultImportOptions = {}) =>
  settle(invokeChannel('data:import-obsidian-vault', options), '导入 Obsidian vault 失败:');

export const exportToObsidianApi = (options: VaultExportOptions = {}) =>
  settle(invokeChannel('data:export-to-obsidian', options), '导出到 Obsidian 失败:');

export const getImporterConfigApi = (name: string) =>
  settle(invokeChannel('data:get-importer-config', name), '获取导入器配置失败:');

export const updateImporterConfigApi = (importerName: string, config: VaultImportConfig) =>
  settle(invokeChannel('data:update-importer-config', { importerName, config }), '更新导入器配置失败:');

export const getExporterConfigApi = (name: string) =>
  settle(invokeChannel('data:get-exporter-config', name), '获取导出器配置失败:');

/**
 * The name travels under exporterName here and under importerName for the importer, so the two
 * payloads cannot be swapped.
 */
export const updateExporterConfigApi = (exporterName: string, config: VaultExportConfig) =>
  settle(invokeChannel('data:update-exporter-config', { exporterName, config }), '更新导出器配置失败:');

/** Never fails: a failure is logged and answered. */
async function settle<Data>(request: Promise<Data>, logText: string): Promise<Outcome<Data>> {
  try {
    // Awaited inside the try on purpose: with the bare promise as data, a rejection would pass the
    // catch by.
    return { success: true, data: await request };
  } catch (error) {
    // The log gets the whole error, the caller only its text.
    console.error(logText, error);
    return { success: false, error: errorMessage(error) };
  }
}
