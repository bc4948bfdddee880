import type { ComponentType } from 'react';
import type { Edition } from '#/core/settings';
import { I18n } from '#/core/text/I18n';

export type RouteEntry = {
  // biome-ignore lint/suspicious/noExplicitAny: every screen has parameters of its own
  screen: ComponentType<any>;
  /** The screen's title in the global search. */
  details?: string;
  enableSearch?: boolean;
  level?: number;
  openMode?: string;
  navigationOptions?: object;
};

export type RouteSet = Record<string, RouteEntry>;

/** A screen that the global search finds by the text of this key, in the language of the moment. */
export const searchable = (key: string, screen: RouteEntry['screen']): RouteEntry => ({
  screen,
  enableSearch: true,
  level: 1,
  get details() {
    return I18n.t(key);
  },
});
type LanguageSets = { default: RouteSet; en?: RouteSet; zh?: RouteSet };

/** The screens of one area, by edition and language; an edition that is not named takes `default`. */
export type ModuleScreenMap = { default: LanguageSets } & { [E in Exclude<Edition, 'default'>]?: LanguageSets };

export type OpIndexEntry = {
  name?: string;
  keywords: string[];
  details?: string;
  version: 1;
  bigClass: 'op';
  rstType: 'op';
  rst: { level?: number; openMode: string; picUrl: ''; picMode: 'local'; link: string };
};

const opIndex = new Map<string, OpIndexEntry>();

export const setOpIndex = (routeName: string, entry: OpIndexEntry) => opIndex.set(routeName, entry);

/** The searchable screens, in the order in which they were first entered. */
export const getOpMap = () => opIndex;

/** The screens of an area for the edition and language. Searchable ones are entered into the index on the way. */
export const getModuleScreens = (table: ModuleScreenMap, edition: Edition, language?: string): RouteSet => {
  const sets = table[edition] ?? table.default;
  const tag = language?.split('-')[0] === 'zh' ? 'zh' : 'en';
  const screens = { ...sets.default, ...(language ? sets[tag] : undefined) };
  for (const [link, { details, enableSearch, level, openMode = 'local' }] of Object.entries(screens)) {
    if (!enableSearch) continue;
    setOpIndex(link, {
      name: details,
      keywords: [],
      details,
      version: 1,
      bigClass: 'op',
      rstType: 'op',
      rst: { level, openMode, picUrl: '', picMode: 'local', link },
    });
  }
  return screens;
};
