import { createStore, type StoreApi } from 'zustand';
import { errorMessage } from '../../../../common/errorMessage';
import type { ResultEnvelope } from '../../../../common/types/result';
import { translate } from '../../../i18n/translate';
import type { ShowSnackbar } from '../../frame/SettingsPageModel';

export interface ConfigSource<Config extends object> {
  /** Names the texts of the notices, and the service in the log. */
  readonly service: 'ai' | 'stt';
  /** Shown until the stored values are there. */
  readonly defaults: Config;
  read(): Promise<ResultEnvelope<Config>>;
  /** `edits` holds the fields that the user has changed and that aren't stored yet. */
  write(config: Config, edits: Partial<Config>): Promise<ResultEnvelope>;
  /** The last one that was opened. */
  form?: ConfigForm<Config>;
}

/** Who comes back before all is stored finds what they have entered, and goes on from there. */
export function openConfigForm<Config extends object>(
  source: ConfigSource<Config>,
  showSnackbar: ShowSnackbar,
): ConfigForm<Config> {
  const form = source.form?.isUnsaved ? source.form : new ConfigForm(source, showSnackbar);
  form.showSnackbar = showSnackbar;
  source.form = form;
  return form;
}

/** A configuration that the core reads and writes as one record. A failed save leaves what was entered on screen. */
export class ConfigForm<Config extends object> {
  readonly state: StoreApi<{ readonly config: Config; readonly runningSaves: number }>;
  private edits: Partial<Config> = {};
  /** Shown in place of the stored values, which belong to what was set before a change that isn't stored yet. */
  private exchanged?: Partial<Config>;
  private isLoaded = false;
  private hasLoadFailed = false;
  private hasUnsentText = false;
  private lastSave: Promise<string | undefined> = Promise.resolve(undefined);

  constructor(
    private readonly source: ConfigSource<Config>,
    public showSnackbar: ShowSnackbar,
  ) {
    this.state = createStore(() => ({ config: source.defaults, runningSaves: 0 }));
  }

  get isUnsaved(): boolean {
    return this.hasUnsentText || this.state.getState().runningSaves > 0;
  }

  async load(): Promise<void> {
    const { service } = this.source;
    try {
      const answer = await this.source.read();
      if (!answer.success) throw new Error(answer.error);
      if (!answer.data) return;
      // What was changed among the defaults is dropped; a later load leaves what the user is typing.
      if (!this.isLoaded) this.edits = {};
      this.isLoaded = true;
      this.state.setState({ config: { ...answer.data, ...this.exchanged, ...this.edits } });
    } catch (error) {
      console.error(`加载${service.toUpperCase()}配置失败:`, error);
      this.hasLoadFailed = true;
      this.tellLoadFailure();
    }
  }

  /** Shows the changes and leaves saving them for later. */
  readonly type = (changes: Partial<Config>): void => {
    this.edits = { ...this.edits, ...changes };
    this.hasUnsentText = this.isLoaded;
    this.state.setState(({ config }) => ({ config: { ...config, ...changes } }));
  };

  readonly change = (changes: Partial<Config>): void => {
    this.type(changes);
    void this.save();
  };

  /** For a change by which other fields get another value, known to the core alone. Until then they show what is given. */
  readonly exchange = async (changes: Partial<Config>, others: Partial<Config>): Promise<void> => {
    // What was typed in them belongs to what is set until now.
    const isStored = await this.saveTyped().then(
      () => true,
      () => false,
    );
    if (!isStored) return;
    this.type({ ...changes, ...others });
    for (const name of Object.keys(others)) Reflect.deleteProperty(this.edits, name);
    this.exchanged = others;
    await this.save();
  };

  /** For a form that is left. Throws what keeps it from being stored. */
  readonly saveTyped = async (): Promise<void> => {
    if (this.state.getState().runningSaves > 0) await this.lastSave;
    const failure = this.hasUnsentText && (await this.save());
    if (failure) throw new Error(failure);
  };

  /** Saves nothing before a load: the defaults would take the place of what is stored. Answers why it failed, if it did. */
  readonly save = (): Promise<string | undefined> => {
    this.lastSave = this.send();
    return this.lastSave;
  };

  private async send(): Promise<string | undefined> {
    if (!this.isLoaded) {
      if (this.hasLoadFailed) this.tellLoadFailure();
      return undefined;
    }
    const { service } = this.source;
    const { exchanged, edits } = this;
    this.hasUnsentText = false;
    this.countSaves(1);
    try {
      const answer = await this.source.write(this.state.getState().config, edits);
      if (!answer.success) throw new Error(answer.error);
      if (this.edits === edits) this.edits = {};
      this.showSnackbar(translate(`${service}.configSaved`), 'success');
      if (exchanged && exchanged === this.exchanged) {
        this.exchanged = undefined;
        await this.load();
      }
      return undefined;
    } catch (error) {
      console.error(`保存${service.toUpperCase()}配置失败:`, error);
      const failure = errorMessage(error) || translate(`${service}.saveFailed`);
      this.hasUnsentText = true;
      this.showSnackbar(failure, 'error');
      return failure;
    } finally {
      this.countSaves(-1);
    }
  }

  private tellLoadFailure(): void {
    this.showSnackbar(translate(`${this.source.service}.loadConfigFailed`), 'error');
  }

  private countSaves(step: number): void {
    this.state.setState(({ runningSaves }) => ({ runningSaves: runningSaves + step }));
  }
}
