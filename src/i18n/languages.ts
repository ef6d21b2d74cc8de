export type LanguageCode = 'zh-CN' | 'en-US';

interface Language {
  readonly code: LanguageCode;
  readonly name: string;
  readonly nativeName: string;
}

/** The languages on offer, in the order in which the settings show them. */
export const SUPPORTED_LANGUAGES: readonly Language[] = [
  { code: 'zh-CN', name: '简体中文', nativeName: '简体中文' },
  { code: 'en-US', name: 'English', nativeName: 'English' },
];

/** The language for a tag such as "zh-TW" that the browser reports. */
export function languageOfTag(tag: string): LanguageCode {
  return /^zh(?!\w)/i.test(tag) ? 'zh-CN' : 'en-US';
}

/** The language of this page while the user has chosen none. Outside a page nothing tells a tag. */
export const defaultLanguage = languageOfTag(globalThis.navigator?.language ?? '');
