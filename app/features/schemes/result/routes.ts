import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap, RouteSet } from '#/core/routes';
import type { SchemeDeviceRow, SchemeResult } from '../making/schemeRecords';
import type { Advantages } from './advantages';

declare module '#/core/navigation' {
  interface Routes {
    /** Without `result`, shows the quote whose id is in the store, else `id`. `key`: the screen that opened it. */
    MSResult: { result?: SchemeResult; id?: string | number; key?: string; backToMakeSchemeHome?: boolean } | undefined;
    /** With cost prices. */
    MSResultPrice: { result: SchemeResult };
    /** `key`: "MakeSchemes" if the list opened it. */
    MSEdit: { result: SchemeResult; key?: string };
    MSEditProjectName: { projectName: string; refresh: (name: string) => void };
    MSEditSpecial: Advantages & { tab: keyof Advantages; refresh: (texts: Advantages) => void };
    MSEditPlace: { item: SchemeDeviceRow; refresh: (row: SchemeDeviceRow) => void };
    /** Edits the user's own rows: new ones, or an existing one. */
    MSEditSpecialSelf: { itemData?: SchemeDeviceRow; refresh: (rows: SchemeDeviceRow[]) => void };
    /** The cloud hasn't answered a request for a quote. */
    FaildPage: undefined;
  }
}

const both = {
  MSResult: { screen: lazyScreen(() => import('./MSResult')) },
  MSEdit: { screen: lazyScreen(() => import('./edit/MSEdit')) },
  MSEditProjectName: { screen: lazyScreen(() => import('./edit/MSEditProjectName')) },
  MSEditSpecial: { screen: lazyScreen(() => import('./edit/MSEditSpecial')) },
  MSEditPlace: { screen: lazyScreen(() => import('./edit/MSEditPlace')) },
  FaildPage: { screen: lazyScreen(() => import('./FaildPage')) },
} satisfies RouteSet;

export const schemeResultRoutes = {
  default: {
    default: {
      ...both,
      MSResultPrice: { screen: lazyScreen(() => import('./prices/PriceSheet')) },
      MSEditSpecialSelf: { screen: lazyScreen(() => import('./edit/MSEditSpecialSelf')) },
    },
  },
  intl: {
    default: {
      ...both,
      MSResultPrice: { screen: lazyScreen(() => import('./prices/PriceList')) },
      // This edition has no own rows, so both names open the advantages.
      MSEditSpecialSelf: both.MSEditSpecial as never,
    },
  },
} satisfies ModuleScreenMap;
