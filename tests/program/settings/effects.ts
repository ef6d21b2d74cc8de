/*
 * Describes settings controls as data: how to operate each one in its panel, and what can then be
 * observed as proof that the setting has taken hold. `change` gets the opened panel and the
 * running program, `effect` asks the program alone, and its answer has to equal `becomes`. The
 * probes look at the file system, at the page, or through `appBridge` at what the core answers.
 * Since the entries share one program, each meets the settings, notes and open pages that the
 * earlier ones have left.
 */
import { existsSync, readdirSync } from 'node:fs';
import path from 'node:path';
import type { Locator } from 'playwright-core';
import { expect } from 'vitest';
import type { Program } from '../../support/program';
import { settingRow } from '../../support/screens/settings';

/** A control of the settings, and what follows from using it. */
interface Effect {
  /** The section, by its name. */
  readonly tab: string;
  /**
   * Serves the title of the test, while `change` finds its control by itself. 无背景, for instance,
   * is a choice in the row 主题壁纸.
   */
  readonly control: string;
  /**
   * Resolving means that the clicks and keys are done, not that the core has stored anything, so
   * `effect` has to be polled.
   */
  readonly change: (panel: Locator, program: Program) => Promise<unknown>;
  /** Asked until it answers `becomes`. It may leave the settings. */
  readonly effect: (program: Program) => unknown;
  /**
   * Compared by `toEqual`, so it can be an array such as `[1, 300]` or a matcher such as
   * `expect.stringContaining`.
   */
  readonly becomes: unknown;
}

/** Turns the switch with that name. */
const flip = (name: string) => (panel: Locator) => panel.getByRole('switch', { name, exact: true }).click();

/** Presses a button, or one of the choices, in the row with that label. */
const press = (label: string, name: string) => (panel: Locator) =>
  settingRow(panel, label).getByRole('button', { name, exact: true }).click();

/** What the core has stored under the key. */
const stored =
  (key: string) =>
  ({ page }: Program) =>
    page.evaluate(`appBridge.settings.get('${key}').then(({ data }) => data)`);

/** They run in this order in one program, whose interface is Chinese. Its user-data folder is its `XDG_CONFIG_HOME` too. */
export const EFFECTS: readonly Effect[] = [
  {
    tab: '通用',
    control: '开机自启',
    change: flip('开机自启'),
    // `readdirSync` throws on a folder that does not exist, so the check comes first. Until the
    // folder is there the answer is `false`, which is not 1, and the polling goes on.
    effect: ({ userDataFolder }) => {
      const entries = path.join(userDataFolder, 'autostart');
      return existsSync(entries) && readdirSync(entries).length;
    },
    becomes: 1,
  },
  {
    tab: '通用',
    control: '关闭主窗口时',
    change: press('关闭主窗口时', '退出 Zezar'),
    effect: stored('close_to_tray'),
    becomes: false,
  },
  {
    tab: '外观',
    control: '主题模式',
    change: press('主题模式', '深色'),
    effect: ({ page }) => page.locator('html').getAttribute('data-theme'),
    becomes: 'dark',
  },
  {
    tab: '外观',
    control: '主题壁纸',
    change: press('主题壁纸', '材质纹理'),
    // `count()` answers at once, with 0 while the element is not there, and leaves the waiting to
    // the poll.
    effect: ({ page }) => page.locator('#zezar-background-pattern').count(),
    becomes: 1,
  },
  {
    tab: '外观',
    control: '无背景',
    change: press('主题壁纸', '无背景'),
    effect: stored('backgroundPattern'),
    becomes: 'none',
  },
  {
    tab: '桌面卡片',
    control: '大小',
    // End takes a slider to its highest value, so 1.25 is the upper limit of the scale.
    change: (panel) => panel.getByRole('slider', { name: '大小' }).press('End'),
    effect: ({ page }) =>
      page.evaluate('appBridge.widgets.getDesktopAppearance().then(({ data }) => data.scale)'),
    becomes: 1.25,
  },
  {
    tab: '快捷键',
    control: '打开命令面板',
    // The keys go to the page and not to a field, so the prompt has to be there before they are
    // pressed. `Control` is the name of the key here, `Ctrl` the spelling that is stored.
    change: async (panel, { page }) => {
      await panel.getByRole('button', { name: '打开命令面板：' }).click();
      await panel.getByText('请按下组合键…').waitFor();
      await page.keyboard.press('Control+Alt+F9');
    },
    effect: ({ page }) =>
      page.evaluate(
        `appBridge.shortcuts.getAll().then(({ data }) => data['panels.commandPalette']?.currentKey)`,
      ),
    becomes: 'Ctrl+Alt+F9',
  },
  {
    tab: '网络代理',
    control: '常用代理配置',
    // The port comes back as text: `toEqual` would not take the number 10809 for '10809'.
    change: (panel) => panel.getByRole('button', { name: 'V2rayN: 10809' }).click(),
    effect: ({ page }) => page.evaluate('appBridge.proxy.getConfig().then(({ data }) => data.port)'),
    becomes: '10809',
  },
  {
    tab: '编辑器',
    control: '自动保存历史快照',
    change: async (panel) => {
      await press('快照最小间隔', '5 分钟')(panel);
      await flip('自动保存历史快照')(panel);
    },
    // Each time it is asked it creates a note of its own and changes it once, so an earlier try
    // cannot add to the number of versions. The 5 minutes chosen above come back as 5 × 60 = 300
    // seconds.
    effect: ({ page }) =>
      page.evaluate(`(async ({ notes }) => {
        const { id } = (await notes.create({ title: '历史', content: '旧' })).data;
        await notes.update(id, { content: '新' });
        const { versions, policy } = (await notes.versions(id)).data;
        return [versions.length, policy.intervalSeconds];
      })(appBridge)`),
    becomes: [1, 300],
  },
  {
    tab: '编辑器',
    control: '工具栏',
    // Drags 标题 out of the toolbar, then leaves the settings for a note, because the result shows
    // in the editor. The note 历史 comes from the entry before this one, which may have created
    // several of them, hence `first()`.
    change: async (panel, { page }) => {
      const zone = (name: string) => panel.getByRole('group', { name, exact: true });
      const hidden = zone('回收站（隐藏的项目）');
      await hidden.scrollIntoViewIfNeeded();
      await zone('工具栏')
        .getByRole('button', { name: '标题' })
        .dragTo(hidden, { targetPosition: { x: 20, y: 20 } });
      // The drop has to have arrived before the click on the rail leaves the settings.
      await hidden.getByRole('button', { name: '标题' }).waitFor();
      await page.locator('[data-tour="notes"]').click();
      await page.mouse.move(0, 0); // The tooltip of the rail lies over the list.
      await page.getByText('历史', { exact: true }).first().click();
    },
    effect: ({ page }) =>
      page
        .getByRole('toolbar', { name: '编辑工具栏' })
        .getByRole('button')
        .first()
        .getAttribute('aria-label'),
    becomes: '粗体',
  },
  {
    tab: '笔记与文件',
    control: '附件最大大小',
    change: async (panel) => {
      await panel.getByRole('spinbutton').fill('1');
      await panel.getByRole('spinbutton').blur();
    },
    // The buffer has 2 ** 20 + 1 = 1048577 bytes, one more than a mebibyte, so it is refused once
    // the limit of 1 is in force.
    effect: ({ page }) =>
      page.evaluate(
        `appBridge.attachments.saveFromBuffer(new Uint8Array(2 ** 20 + 1), 'a.bin').then(({ success }) => success)`,
      ),
    becomes: false,
  },
  {
    tab: '待办',
    control: '默认视图',
    change: async (panel, { page }) => {
      await press('默认视图', '专注')(panel);
      await page.locator('[data-tour="todo"]').click();
    },
    // The pressed button is the view in use. Its text may hold more than the label, so only a part
    // of it is compared.
    effect: ({ page }) => page.getByLabel('待办视图').getByRole('button', { pressed: true }).textContent(),
    becomes: expect.stringContaining('专注'),
  },
  {
    tab: '关于',
    control: '复制调试信息',
    change: (panel) => panel.getByRole('button', { name: '复制调试信息' }).click(),
    // Reads back what was copied and takes the fourth line. A shorter text gives `undefined`, and
    // the poll asks again.
    effect: async ({ page }) => (await page.evaluate<string>('appBridge.system.readText()')).split('\n')[3],
    becomes: 'platform: linux',
  },
];
