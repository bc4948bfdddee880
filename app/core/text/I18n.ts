import { I18n as Catalogue, type TranslateOptions } from 'i18n-js';
import { Constant } from '#/core/constants/Constant';
import * as homeEn from '#/core/text/home/en';
import * as installerEn from '#/core/text/installer/en';

type Tree = { [key: string]: string | Tree };
type Sets = { installer: object; home: object };

/** The other languages are fetched when they are chosen; what they lack shows in English. */
const languages: Record<string, (() => Promise<Sets>) | undefined> = {
  zh: async () => ({
    installer: await import('#/core/text/installer/zh'),
    home: await import('#/core/text/home/zh'),
  }),
};

/** The base's texts, and from the other tree what the base lacks, at every depth. */
const merge = (base: Tree, other: Tree): Tree => {
  const result: Tree = { ...other };
  for (const [key, text] of Object.entries(base)) {
    const beside = other[key];
    result[key] = typeof text === 'object' && typeof beside === 'object' ? merge(text, beside) : text;
  }
  return result;
};

const forEdition = ({ installer, home }: Sets) =>
  Constant.isHomeApp() ? merge({ ...home } as Tree, installer as Tree) : merge({ ...installer } as Tree, home as Tree);

const catalogue = new Catalogue({ en: forEdition({ installer: installerEn, home: homeEn }) });
catalogue.enableFallback = true;
catalogue.defaultLocale = 'en';
catalogue.locale = 'en';

export const LANGUAGES = ['en', 'zh', 'vi', 'tr', 'ru', 'id', 'th', 'es', 'my'] as const;

export const I18n = {
  /** The text of a dotted key in the current language, with `{{name}}` replaced by the parameter of that name. */
  t: (key: string, params?: TranslateOptions): string => catalogue.t(key, params),
  /** The current language's tag, such as "en" or "zh-Hans-CN". */
  get locale() {
    return catalogue.locale;
  },
  currentLocale: () => catalogue.locale,
};

/** Fetches the language's texts where there are any, and makes it the current one. */
export const setLanguage = async (tag: string) => {
  const language = tag.split('-')[0] ?? 'en';
  const load = languages[language];
  if (load && !catalogue.translations[language]) catalogue.store({ [language]: forEdition(await load()) });
  catalogue.locale = tag;
};

export const onLanguageChange = (listener: () => void) => catalogue.onChange(listener);
