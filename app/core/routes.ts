import type { ReactNode } from 'react';
import type { RouteName, ScreenProps } from '#/core/navigation';
import type { Edition } from '#/core/settings';
import { I18n } from '#/core/text/I18n';

type RouteEntry<Props> = {
  screen: (props: Props) => ReactNode;
  /** The screen's title in the global search. */
  details?: string;
  enableSearch?: boolean;
  level?: number;
  openMode?: string;
  navigationOptions?: object;
};

/** For a screen without the usual header. `useHeader` hides it, too, but only once the screen's code is loaded. */
export const noHeader = { headerShown: false };

/** For a page that is `wide`. Without it, “Back” would jump sideways once the page's code is loaded. */
export const widePage = { wide: true };

/** Screens by name. Each takes the parameters that `Routes` declares for it. */
export type RouteSet = { [Name in RouteName]?: RouteEntry<ScreenProps<Name>> };

/** A screen that the global search finds by the text of `key`, in the current language. */
export const searchable = <Props>(key: string, screen: RouteEntry<Props>['screen']): RouteEntry<Props> => ({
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

export type NamesIn<Table> = Table extends ModuleScreenMap
  ? { [E in keyof Table]: { [L in keyof Table[E]]: keyof Table[E][L] }[keyof Table[E]] }[keyof Table]
  : never;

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

/** Returns the searchable screens, in the order in which they were added. */
export const getOpMap = () => opIndex;

/**
 * Returns the screens of an area for an edition and a language. Those that the user may search for are added to the
 * application's search.
 */
export const getModuleScreens = (table: ModuleScreenMap, edition: Edition, language?: string): RouteSet => {
  const sets = table[edition] ?? table.default;
  const tag = language?.split('-')[0] === 'zh' ? 'zh' : 'en';
  const screens = { ...sets.default, ...(language ? sets[tag] : undefined) };
  for (const [link, screen] of Object.entries(screens)) {
    const { enableSearch, level, openMode = 'local' } = screen;
    if (!enableSearch) continue;
    setOpIndex(link, {
      // In a browser the texts may not be loaded yet.
      get name() {
        return screen.details;
      },
      keywords: [],
      get details() {
        return screen.details;
      },
      version: 1,
      bigClass: 'op',
      rstType: 'op',
      rst: { level, openMode, picUrl: '', picMode: 'local', link },
    });
  }
  return screens;
};
