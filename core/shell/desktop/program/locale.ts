import { execFileSync } from 'node:child_process';

/** The user's locale such as "zh-CN"; "" when the system does not tell. */
export function findLocale(platform: NodeJS.Platform, env: NodeJS.ProcessEnv): string {
  if (platform === 'darwin') return readFirstMacLanguage() ?? Intl.DateTimeFormat().resolvedOptions().locale;
  if (platform === 'win32') return Intl.DateTimeFormat().resolvedOptions().locale;
  return readPosixLocale(env.LC_ALL || env.LC_MESSAGES || env.LANG || '');
}

/** `zh_CN.UTF-8@pinyin` is zh-CN. `C` and `POSIX` stand for "none". */
function readPosixLocale(name: string): string {
  const locale = name.replace(/[.@].*$/, '').replaceAll('_', '-');
  return locale === 'C' || locale === 'POSIX' ? '' : locale;
}

/** A program started from the Dock has no locale in its environment; the system keeps it in its preferences. */
function readFirstMacLanguage(): string | undefined {
  try {
    const list = execFileSync('/usr/bin/defaults', ['read', '-g', 'AppleLanguages'], {
      encoding: 'utf8',
      stdio: ['ignore', 'pipe', 'ignore'],
      timeout: 2000,
    });
    return list.match(/[A-Za-z][\w-]+/)?.[0];
  } catch {
    return undefined;
  }
}
