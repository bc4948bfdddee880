/** Each language's own name, and its English one for users who can't read the screen. */
const names: Record<string, [own: string, english?: string]> = {
  en: ['English'],
  zh: ['简体中文', 'Chinese'],
  vi: ['Tiếng Việt', 'Vietnamese'],
  tr: ['Türkçe', 'Turkish'],
  ru: ['Русский', 'Russian'],
  id: ['Bahasa Indonesia', 'Indonesian'],
  th: ['ไทย', 'Thai'],
  es: ['Español', 'Spanish'],
  my: ['မြန်မာ', 'Burmese'],
};

/** Returns the language for a tag such as "zh-Hans-CN". Unknown ones become English. */
export const languageOf = (tag: string): string => {
  const language = tag.split('-')[0] ?? '';
  return language in names ? language : 'en';
};

export const languageName = (tag: string): string => names[languageOf(tag)]?.[0] ?? '';

export const englishName = (tag: string): string | undefined => names[languageOf(tag)]?.[1];
