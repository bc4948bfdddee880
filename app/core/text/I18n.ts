import { Constant } from '#/core/constants/Constant';
import * as homeEn from '#/core/text/home/en';
import * as installerEn from '#/core/text/installer/en';

type Tree = { readonly [key: string]: string | Tree };
type Sets = { installer: Tree; home: Tree };

export const LANGUAGES = ['en', 'zh', 'vi', 'tr', 'ru', 'id', 'th', 'es', 'my'] as const;

const texts: Record<string, Sets | undefined> = { en: { installer: installerEn, home: homeEn } };

/** The other languages are fetched when they are chosen; what they lack shows in English. */
const languages: Record<string, (() => Promise<Sets>) | undefined> = {
  zh: async () => ({
    installer: await import('#/core/text/installer/zh'),
    home: await import('#/core/text/home/zh'),
  }),
};

let locale = 'en';
const listeners = new Set<() => void>();

const languageOf = (tag: string) => tag.split('-')[0] ?? 'en';

/** The edition's own set comes first, and gives way to the other where it lacks the text. */
const find = (language: string, path: string[]): string | undefined => {
  const { installer, home } = texts[language] ?? {};
  for (const set of Constant.isHomeApp() ? [home, installer] : [installer, home]) {
    const found = path.reduce<string | Tree | undefined>((part, name) => (part as Tree | undefined)?.[name], set);
    if (typeof found === 'string') return found;
  }
  return undefined;
};

export const I18n = {
  /** The text of a dotted key in the current language, with `{{name}}` replaced by the parameter of that name. */
  t: (key: string, params: object = {}, language = languageOf(locale)): string => {
    const path = key.split('.');
    const text = find(language, path) ?? find('en', path) ?? key;
    return text.replace(/\{\{(.*?)\}\}/g, (_, name) => String((params as Record<string, unknown>)[name] ?? ''));
  },
  /** The current language's tag, such as "en" or "zh-Hans-CN". */
  get locale() {
    return locale;
  },
  currentLocale: () => locale,
};

let chosen = locale;

/** Fetches the language's texts where there are any, and makes it the current one unless another is chosen meanwhile. */
export const setLanguage = async (tag: string) => {
  chosen = tag;
  const language = languageOf(tag);
  texts[language] ??= await languages[language]?.();
  if (chosen !== tag) return;
  locale = tag;
  for (const listener of listeners) listener();
};

export const onLanguageChange = (listener: () => void) => {
  listeners.add(listener);
  return () => void listeners.delete(listener);
};
