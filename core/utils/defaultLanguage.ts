import { getShell } from '../shell';

/** The interface language of a fresh installation: Chinese on a Chinese system, English everywhere else. */
export function detectDefaultLanguage(env = process.env): 'zh-CN' | 'en-US' {
  const { isPresent, program } = getShell();
  const locale = (isPresent && program.getLocale()) || env.LC_ALL || env.LC_MESSAGES || env.LANG || '';
  return /^zh(?!\w)/i.test(locale.replace('_', '-')) ? 'zh-CN' : 'en-US';
}
