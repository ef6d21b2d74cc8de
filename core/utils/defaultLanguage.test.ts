import { afterEach, expect, it } from 'vitest';
import { installShell } from '../shell';
import { createRecordingShell } from '../shell/recording/RecordingShell';
import { detectDefaultLanguage } from './defaultLanguage';

afterEach(() => installShell());

it.each([
  [{ LANG: 'zh_CN.UTF-8' }, 'zh-CN'],
  [{ LANG: 'zh_CN.UTF-8', LC_ALL: 'en_US.UTF-8' }, 'en-US'],
  [{ LANG: 'en_US.UTF-8', LC_ALL: '', LC_MESSAGES: 'zh-TW' }, 'zh-CN'],
  [{ LANG: 'ZH' }, 'zh-CN'],
  [{ LANG: 'zhx' }, 'en-US'],
  [{ LANG: 'C' }, 'en-US'],
  [{}, 'en-US'],
])('reads %j as %s without a desktop', (env, language) => expect(detectDefaultLanguage(env)).toBe(language));

it('asks the desktop first', () => {
  const { shell } = createRecordingShell('/nowhere');
  const setLocale = (locale: string) => {
    shell.program.getLocale = () => locale;
  };
  installShell(shell);
  setLocale('zh-Hans-CN');
  expect(detectDefaultLanguage({ LANG: 'en_US.UTF-8' })).toBe('zh-CN');
  setLocale('');
  expect(detectDefaultLanguage({ LANG: 'zh_CN.UTF-8' })).toBe('zh-CN');
});
