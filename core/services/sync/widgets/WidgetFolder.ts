import { downloadTextIfThere, type RemoteClient } from '../RemoteClient';
import type { SentRecord } from '../SentRecord';
import type { StrayTexts } from '../StrayTexts';
import { publishShared, readShared } from '../sharedFiles';
import { isNotFound, isRefusedWith } from '../webdav/errors';
import { toFileName } from '../webdav/toFileName';
import { emptyIndex, MANIFEST_VERSION, readIndex, toPlainIndex, type WidgetIndex } from './widgetIndex';

/** The widgets' place on the server, for one run. It is apart from the main index, where phones take all for notes. */
export class WidgetFolder {
  private readonly path: string;
  private directories?: Promise<void>;
  private readonly settledPaths: string[] = [];

  constructor(
    readonly client: RemoteClient,
    private readonly rootPath: string,
    readonly sent?: SentRecord,
    private readonly strays?: StrayTexts,
  ) {
    this.path = `${rootPath}widgets/v2/`;
  }

  codePath(widgetId: string): string {
    return `${this.path}code/${toFileName(widgetId)}.html`;
  }

  dataPath(instanceId: string): string {
    return `${this.path}data/${toFileName(instanceId)}.json`;
  }

  async loadRemoteManifest(): Promise<WidgetIndex> {
    try {
      return readIndex(await readShared(this, `${this.path}manifest.json`));
    } catch (error) {
      if (isNotFound(error)) return emptyIndex();
      throw error;
    }
  }

  publish(index: WidgetIndex, now: number): Promise<void> {
    const manifest = { version: MANIFEST_VERSION, updated_at: now, ...toPlainIndex(index) };
    return publishShared(this, `${this.path}manifest.json`, manifest);
  }

  /** One attempt in a run, and only when there is something to write. */
  prepareUpload(): Promise<void> {
    this.directories ??= this.ensureDirectories();
    return this.directories;
  }

  async send(path: string, text: string, contentType: string): Promise<void> {
    this.sent?.record([{ path, text }]);
    await this.client.uploadText(path, text, contentType);
  }

  /** Whether an earlier run began to write the file and never published an index for it. */
  isUnsettled(path: string): boolean {
    return this.sent?.has(path) ?? false;
  }

  /** Whether the server's text is what such a run left behind. Some servers drop a file whose upload broke off. */
  isLeftOver(path: string, text: string | null): boolean {
    return text === null ? this.isUnsettled(path) : (this.sent?.isOwn(path, text) ?? false);
  }

  /** Whether the text that the index doesn't describe is of no pass that is still under way. */
  isAbandoned(path: string, text: string | null, indexed: unknown): boolean {
    return this.strays?.isAbandoned(path, text, indexed) ?? false;
  }

  /** Null only where the absence may be this device's own doing. */
  read(path: string): Promise<string | null> {
    return this.isUnsettled(path) ? downloadTextIfThere(this.client, path) : this.client.downloadText(path);
  }

  /** The index of this run describes the file. */
  settle(path: string): void {
    this.settledPaths.push(path);
    this.strays?.forget(path);
  }

  /** Once the server holds that index. */
  forgetSettled(): void {
    this.sent?.forget(this.settledPaths);
  }

  private async ensureDirectories(): Promise<void> {
    for (const folder of [`${this.rootPath}widgets/`, this.path, `${this.path}code/`, `${this.path}data/`]) {
      await this.client.createDirectory(folder).catch((error: unknown) => {
        if (!isRefusedWith(error, 301, 405, 409)) throw error;
      });
    }
  }
}
