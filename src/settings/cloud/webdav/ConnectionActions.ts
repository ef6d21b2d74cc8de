import { Errands } from '../../../../common/Errands';
import { errorMessage } from '../../../../common/errorMessage';
import { confirmAction } from '../../../ui/notify/notify';
import { isCalendarOn, returnToFormerWay } from '../overview/toggleSyncRow';
import { serverLabel } from '../webDavProvider';
import { emptyWebDavDraft, findMissing, isDirty, storedDraft, type WebDavDraft } from './draft';
import { panelMode, type WebDavPanelModel } from './WebDavPanelModel';

const SERVICE = 'Zezar-v3';

/** Setting up the account, changing it and giving it up. */
export class ConnectionActions {
  private readonly saves = new Errands();

  constructor(private readonly panel: WebDavPanelModel) {}

  readonly onStart = (): void => this.panel.set({ flow: 'setup', testResult: undefined });

  readonly onSwitch = (): void => {
    // A password typed for the present account must not go along to the next one.
    this.panel.setDraft({ password: '' });
    this.panel.set({ flow: 'switch', message: undefined, testResult: undefined });
  };

  readonly onCancel = (): Promise<void> => {
    this.panel.dropDraft();
    return this.panel.reload();
  };

  /** Answers whether the server let the user in. Nothing is stored. */
  readonly onTest = async (): Promise<boolean> => {
    const { panel } = this;
    // Ends before the server is asked, so the test never goes out with a field missing.
    if (findMissing(panel.connection)) return this.reportTest('error', '请先填写账号和完整的密码');
    panel.set({ testResult: undefined });
    // In MANAGE mode the last test result also stands as the panel's message, so both have to go.
    if (panelMode(panel.state) === 'MANAGE') panel.set({ message: undefined });
    return panel.during('testing', async () => {
      try {
        const isWebDav = await appBridge.sync.testConnection(SERVICE, panel.connection);
        // An ordinary web server answers too.
        if (!isWebDav) return this.reportTest('error', '连接失败：该地址不是 WebDAV 服务');
        return this.reportTest('success', '连接成功');
      } catch (error) {
        return this.reportTest('error', `连接失败：${errorMessage(error)}`);
      }
    });
  };

  /** Ends the wizard, and also resumes a paused account. */
  readonly onEnable = async (): Promise<void> => {
    const { panel } = this;
    if (!this.validate()) return;
    const { flow, draft, status } = panel.state;
    panel.set({ saving: true, busy: true, message: undefined });
    try {
      // They travel one way only. An account that carries them already goes on doing so.
      if (!status?.enabled && (await isCalendarOn())) await appBridge.sync.disableCategory('todos');
      await appBridge.sync.switchService(SERVICE, panel.connection);
      // The wizard has promised it. An account that is resumed or exchanged keeps the user's choice.
      if (flow === 'setup') await appBridge.sync.toggleAutoSync(true);
      await returnToFormerWay();
      panel.tell('success', flow === 'switch' ? `已切换到 ${serverLabel(draft.baseUrl)}` : '同步已恢复');
      await panel.reload();
      // A failure above skips this, so what the user typed is still there for another try.
      panel.dropDraft();
    } catch (error) {
      panel.tell('error', `${flow === 'switch' ? '切换失败：' : '恢复失败：'}${errorMessage(error)}`);
      // The failure is told twice: as the panel's message and as the result beside the connection
      // test.
      panel.set({ testResult: { type: 'error', text: `连接被拒绝：${errorMessage(error)}` } });
    } finally {
      panel.set({ saving: false, busy: false });
    }
  };

  /** One after the other: the user may leave the next field while the core still tries the server. */
  readonly onSave = (): Promise<void> => this.saves.run(() => this.saveChanges());

  readonly onDisconnect = async (): Promise<void> => {
    const message = '断开后将停止同步并清除已保存的密码。\n本地数据不会受到影响，下次仍可重新配置。';
    if (!(await confirmAction({ title: '断开同步账户', message, confirmText: '确认断开', danger: true })))
      return;
    await this.whileBusy('断开失败：', async () => {
      // A paused account has nothing to stop, so it is disconnected straight away.
      if (this.panel.state.status?.enabled) await appBridge.sync.disable();
      await appBridge.sync.disconnect();
      // Reached only if the calls before it succeeded; after a failure the panel goes on showing
      // the account.
      this.forgetAccount('账户已断开');
    });
  };

  readonly onClearAll = async (): Promise<void> => {
    const message = '将清除本地保存的账户、密码和同步缓存，下次需要重新配置。是否继续？';
    if (!(await confirmAction({ title: '确认清除全部配置', message, confirmText: '确认清除', danger: true })))
      return;
    await this.whileBusy('清除失败：', async () => {
      await appBridge.sync.clearAll();
      this.forgetAccount('所有配置和缓存已清除，请重新配置');
      await this.panel.reload();
    });
  };

  readonly onDisable = (): Promise<void> =>
    this.whileBusy('停用失败：', async () => {
      await appBridge.sync.disable();
      this.panel.tell('success', '同步已停用，账户和应用密码仍会保留');
      this.panel.dropDraft();
      await this.panel.reload();
    });

  private async saveChanges(): Promise<void> {
    const { panel } = this;
    // `sent` is kept to find out later what the user typed while the save was under way.
    const { draft: sent, status } = panel.state;
    // Judged when the save's turn comes, not when the field was left. If the save before it has
    // stored the same change already, the draft is no longer dirty and nothing is sent.
    if (panelMode(panel.state) !== 'MANAGE' || !isDirty(sent, status) || !this.validate()) return;
    panel.set({ testResult: undefined });
    const save = async () => {
      const saved = await appBridge.sync.saveConfig(panel.connection);
      panel.tell('success', '账户已保存', 'advanced');
      // The saved values replace the draft, except where the user has typed on. If only `rootPath`
      // changed during the save, `typedSince` answers just that field, and the rest comes from
      // `saved`.
      panel.set({ status: saved, draft: { ...storedDraft(saved), ...typedSince(sent, panel.state.draft) } });
    };
    await this.whileBusy('保存失败：', save, 'advanced');
  }

  /**
   * Tells the user what is missing, so callers need only stop when this answers false.
   */
  private validate(): boolean {
    const missing = findMissing(this.panel.connection);
    if (missing) this.panel.tell('error', missing);
    return !missing;
  }

  /**
   * Answers whether the test succeeded, so that `onTest` can return the report directly.
   */
  private reportTest(type: 'success' | 'error', text: string): boolean {
    const testResult = { type, text, scope: 'advanced' } as const;
    this.panel.set({ testResult });
    if (panelMode(this.panel.state) === 'MANAGE') this.panel.set({ message: testResult });
    return type === 'success';
  }

  /**
   * Clears status and draft together, since a draft left behind would still hold the removed
   * account's details. The report comes last.
   */
  private forgetAccount(report: string): void {
    this.panel.set({ status: undefined, draft: emptyWebDavDraft, flow: 'auto', testResult: undefined });
    this.panel.tell('success', report);
  }

  /**
   * The attempt runs inside `during`, so the panel counts as busy until a failure has been
   * reported too.
   */
  private whileBusy(...attempt: Parameters<WebDavPanelModel['attempt']>): Promise<void> {
    return this.panel.during('busy', () => this.panel.attempt(...attempt));
  }
}

/**
 * Compares the draft as it was sent with the draft as it is now, and answers the present values of
 * the fields that differ. With no difference the object is empty and overrides nothing.
 */
function typedSince(sent: WebDavDraft, now: WebDavDraft): Partial<WebDavDraft> {
  const changed = (['baseUrl', 'rootPath', 'password'] as const).filter(
    (field) => now[field] !== sent[field],
  );
  return Object.fromEntries(changed.map((field) => [field, now[field]]));
}
