import { useSyncExternalStore } from 'react';
import { defaultLanguage, type LanguageCode, SUPPORTED_LANGUAGES } from './languages';
import { lookUp, type Message, type MessageNamespace, type MessageParameters } from './lookUp';
import type { ListKey, TextKey } from './messageKeys';
import { messagesEnUS } from './messagesEnUS';
import { messagesZhCN } from './messagesZhCN';

const BUNDLES: Readonly<Record<LanguageCode, MessageNamespace>> = {
  'zh-CN': messagesZhCN,
  'en-US': messagesEnUS,
};

let activeLanguage = defaultLanguage;
const followers = new Set<() => void>();

/** The text of a message key in the page's language: `translate('common.lastSaved', { time })`. */
export function translate(key: TextKey, parameters?: MessageParameters): string;
export function translate(key: ListKey, options: { readonly returnObjects: true }): readonly string[];
export function translate(key: string, parameters?: MessageParameters): Message {
  return lookUp(BUNDLES[activeLanguage], key, parameters);
}

/** Switches this page to a language, or to its default when it isn't on offer. */
export function setLanguage(code?: string): MessageNamespace {
  activeLanguage = SUPPORTED_LANGUAGES.find((language) => language.code === code)?.code ?? defaultLanguage;
  document.documentElement.lang = activeLanguage;
  for (const follow of followers) follow();
  return BUNDLES[activeLanguage];
}

/** The page's language for components that draw texts. They are drawn anew when it changes. */
export function useI18n() {
  const language = useSyncExternalStore(followLanguage, () => activeLanguage);
  return { t: translate, language, messages: BUNDLES[language], changeLanguage: setLanguage };
}

function followLanguage(follow: () => void): () => void {
  followers.add(follow);
  return () => followers.delete(follow);
}
