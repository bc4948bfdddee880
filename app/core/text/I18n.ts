import { Constant } from '#/core/constants/Constant';
import { english, fetchEnglish } from './english';
import { unbroken } from './unbroken';

type Tree = { readonly [key: string]: string | Tree };
type Sets = { installer: Tree; home: Tree };

export const LANGUAGES = ['en', 'zh', 'vi', 'tr', 'ru', 'id', 'th', 'es', 'my'] as const;

const texts: Record<string, Sets | undefined> = { en: english };

const setsOf = async (...sets: [installer: Promise<Tree>, home: Promise<Tree>]): Promise<Sets> => {
  const [installer, home] = await Promise.all(sets);
  return { installer, home };
};

/** The other languages are fetched when they are chosen. */
const languages: Record<string, (() => Promise<Sets>) | undefined> = {
  zh: () => setsOf(import('./installer/zh'), import('./home/zh')),
  vi: () => setsOf(import('./installer/vi'), import('./home/vi')),
  tr: () => setsOf(import('./installer/tr'), import('./home/tr')),
  ru: () => setsOf(import('./installer/ru'), import('./home/ru')),
  id: () => setsOf(import('./installer/id'), import('./home/id')),
  th: () => setsOf(import('./installer/th'), import('./home/th')),
  es: () => setsOf(import('./installer/es'), import('./home/es')),
  my: () => setsOf(import('./installer/my'), import('./home/my')),
};

let locale = 'en';
const listeners = new Set<() => void>();

const languageOf = (tag: string) => tag.split('-')[0] ?? 'en';

/** Looks for a text in the edition's own set, then in the other one. */
const findText = (language: string, path: string[]): string | undefined => {
  const { installer, home } = texts[language] ?? {};
  for (const set of Constant.isHomeApp() ? [home, installer] : [installer, home]) {
    const text = path.reduce<string | Tree | undefined>((part, name) => (part as Tree | undefined)?.[name], set);
    if (typeof text === 'string') return text;
  }
  return undefined;
};

/** Returns the index of the plural form that goes with a number. Phones have no `Intl.PluralRules`. */
export const formFor = (language: string, number: number): number => {
  if (language !== 'ru') return number === 1 ? 0 : 1;
  const lastDigit = number % 10;
  const lastTwoDigits = number % 100;
  if (lastDigit === 1 && lastTwoDigits !== 11) return 0;
  return lastDigit >= 2 && lastDigit <= 4 && (lastTwoDigits < 12 || lastTwoDigits > 14) ? 1 : 2;
};

type Signs = readonly [decimal: string, thousands: string, percent?: string];

const SIGNS: Record<string, Signs | undefined> = {
  en: ['.', ',', '$1\u00a0%'],
  vi: [',', '.'],
  tr: [',', '.', '%$1'],
  ru: [',', '\u00a0', '$1\u00a0%'],
  id: [',', '.'],
  es: [',', '.', '$1\u00a0%'],
};

/** Returns the decimal and thousands separators of a language, and how it places the percent sign. */
export const numberSigns = (language = languageOf(locale)): Signs => SIGNS[language] ?? ['.', ','];

/**
 * Formats a number for a language: "12,5" in Russian. `digits`: the number of decimals; all if absent. Also takes
 * figures that are written in English, such as "1,234.5" and "12.5%".
 */
export const numberText = (value: number | string, digits?: number, language = languageOf(locale)): string => {
  const [decimal, thousands, percent] = numberSigns(language);
  const text = typeof value === 'string' || digits === undefined ? String(value) : value.toFixed(digits);
  const figure = text.replace(/[.,]/g, (sign) => (sign === '.' ? decimal : thousands));
  return figure.replace(/^(.*?)\s?%$/, percent ?? '$1%');
};

/** Formats a figure with its unit, as every page shows it: "-65 dBm", "62 %". A line never breaks between them. */
export const withUnit = (value: number | string, unit: string, digits?: number): string =>
  numberText(`${digits === undefined ? value : Number(value).toFixed(digits)}\u00a0${unit}`);

export const I18n = {
  /**
   * Returns the text of a dotted key in the current language. `{{count}}` is replaced by the parameter of that name,
   * `{{count|client|clients}}` by the plural form that goes with it. Most languages have two forms, Russian has three
   * (for 1, 2 and 5), and some have one.
   */
  t: (key: string, params: object = {}, language = languageOf(locale)): string => {
    const path = key.split('.');
    const translation = findText(language, path);
    const text = translation ?? findText('en', path) ?? key;
    return unbroken(text).replace(/\{\{(.*?)\}\}/g, (_, placeholder: string) => {
      const [name = '', ...forms] = placeholder.split('|');
      const value = (params as Record<string, unknown>)[name] ?? '';
      if (!forms.length) return typeof value === 'number' ? numberText(value, undefined, language) : String(value);
      return forms[formFor(translation ? language : 'en', Number(value))] ?? forms.at(-1) ?? '';
    });
  },
  /** The current language's tag, such as "en" or "zh-Hans-CN". */
  get locale() {
    return locale;
  },
  currentLocale: () => locale,
};

/** In a browser the texts come over the network. Marks a failure to load them as `offline`. */
const throwAsOffline = (error: Error): never => {
  throw Object.assign(error, { kind: 'offline' });
};

let chosenTag = locale;

/** Loads the texts of a language and makes it the current one, unless another is chosen meanwhile. */
export const setLanguage = async (tag: string) => {
  chosenTag = tag;
  const language = languageOf(tag);
  texts[language] ??= await languages[language]?.().catch(throwAsOffline);
  if (chosenTag !== tag) return;
  locale = tag;
  for (const listener of listeners) listener();
};

/** Loads the English texts that a web page starts without. Every language falls back on them. */
export const completeTexts = async () => {
  texts.en = await fetchEnglish();
};

export const onLanguageChange = (listener: () => void) => {
  listeners.add(listener);
  return () => void listeners.delete(listener);
};
