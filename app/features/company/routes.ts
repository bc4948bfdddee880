/*
 * Lists the screens of the company area and the parameters they can be opened with. The types are
 * merged into the navigation's own Routes interface, while each screen is given as a function that
 * imports its module when called. One map for each edition is exported, both built on the same
 * shared part. `satisfies` checks their shape but keeps their exact keys for the importer.
 */
import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { Membership } from './membership';
import type { CityRow } from './regions/regionTable';
import type { Company, StaffMember } from './teamCalls';

/**
 * The parameters may be missing altogether, so a screen must read them with a fallback, as
 * StaffDetail does with `route.params ?? {}`.
 */
type Titled = { title?: string } | undefined;

/**
 * Both editions share these names: JoinCompany passes the type check in either one, but only the
 * intl map below has a screen for it. A new screen needs an entry here and one in a map.
 */
declare module '#/core/navigation' {
  interface Routes {
    /** Changes the user's present company; `teamId` is ignored. */
    StaffCompanyCreate: { title?: string; teamId?: string | number } | undefined;
    StaffCompanyCreateSuccess: { title?: string; teamData?: Company; AllCityList?: CityRow[] } | undefined;
    AreaPicker: undefined;
    MyCompanyPre: Titled;
    MyCompany: Titled;
    StaffList: Titled;
    /** `getTeamList`: renews the list on the previous screen. */
    staffAdd: { title?: string; getTeamList?: () => void } | undefined;
    staffDetail: { title?: string; item?: StaffMember } | undefined;
    StaffListRemove: Titled;
    UserCenterDetail: Titled;
    JoinCompany: Titled;
    SalesAuth: { title?: string; teamMembers?: Membership } | undefined;
    SalesAuthHelp: undefined;
    serviceProvider: Titled;
    serviceProviderIntl2: Titled;
  }
}

const shared = {
  StaffCompanyCreate: { screen: lazyScreen(() => import('./create/StaffCompanyCreate')) },
  StaffCompanyCreateSuccess: { screen: lazyScreen(() => import('./create/StaffCompanyCreateSuccess')) },
  AreaPicker: { screen: lazyScreen(() => import('./regions/AreaPicker')) },
  MyCompanyPre: { screen: lazyScreen(() => import('./own/MyCompanyPre')) },
  MyCompany: { screen: lazyScreen(() => import('./own/MyCompany')) },
  StaffList: { screen: lazyScreen(() => import('./staff/StaffList')) },
  staffAdd: { screen: lazyScreen(() => import('./staff/StaffAdd')) },
  staffDetail: { screen: lazyScreen(() => import('./staff/StaffDetail')) },
  StaffListRemove: { screen: lazyScreen(() => import('./staff/StaffListRemove')) },
  UserCenterDetail: { screen: lazyScreen(() => import('./own/UserCenterDetail')) },
  SalesAuth: { screen: lazyScreen(() => import('./binding/SalesAuth')) },
};

const domestic = {
  serviceProvider: { screen: lazyScreen(() => import('./binding/ServiceProvider')) },
};

const providerIntl = { screen: lazyScreen(() => import('./binding/ServiceProviderIntl')) };

/**
 * Spread after `shared`, so a name that stood in both would take the screen given here.
 */
const intl = {
  JoinCompany: { screen: lazyScreen(() => import('./binding/JoinCompany')) },
  SalesAuthHelp: { screen: lazyScreen(() => import('./binding/SalesAuthHelp')) },
  serviceProviderIntl2: providerIntl,
  // Other areas open this page in each edition.
  serviceProvider: providerIntl,
};

/** The shared screens adapt to the edition. */
export const staffCompanyRoutes = {
  default: { default: { ...shared, ...domestic } },
  intl: { default: { ...shared, ...intl } },
} satisfies ModuleScreenMap;
