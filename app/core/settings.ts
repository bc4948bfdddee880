export type Edition = 'default' | 'intl' | 'homeDefault' | 'homeIntl';

/** Where the outside is reached. Every cloud base may be a host of its own in production. */
export type Endpoints = {
  /** A device's local web API at its two default management addresses. */
  kestro: string;
  kestro254: string;
  nimbo: string;
  nimboIntl: string;
  nimboAS: string;
  nimboEU: string;
  nimboRU: string;
  nimboRealserver: string;
  nimbo4: string;
  nimbo4Intl: string;
  nimbo4AI: string;
  nimbo4AIIntl: string;
  nimboWeb: string;
  nimboPingBridge: string;
  perfHost: string;
  s2b2c: string;
  trueName: string;
  countryTest: string;
  privacyUrl: string;
  /** The simulated surroundings of the simulated phone; empty on a real one. */
  room: string;
};

/** Addresses on the web beside the cloud's services. */
export type WebPages = {
  /** Under which iOS brings the user back from WeChat. */
  universalLink: string;
  /** The picture on a card that has none of its own: the application's, and the maker's. */
  applicationPicture: string;
  makerPicture: string;
  /** Where the application is fetched from: what the code for friends leads to, and cards without a link. */
  download: string;
  /** The cloud's web sites by continent. */
  sites: { EU: string; RU: string; AS: string };
  /** The customer-service chat, and the number of our account there. */
  chat: string;
  chatAccount: string;
  /** The after-sales service. */
  repair: string;
  /** Articles that the maker publishes. */
  aboutArticle: string;
  knowledgeArticle: string;
  teachingArticle: string;
  /** The maker's shop. */
  shop: string;
  /** The page with the film that helps home owners to choose, and which film that is. */
  helpFilm: string;
  /** Where the films for the international edition lie. */
  films: string;
  /** Below it lie the short links with which an owner takes over his network. */
  shortLinks: string;
  /** Where visitors of partners' events sign up and answer. */
  partnerSite: string;
  /** The owners' program within WeChat, and what opens where there is none. */
  miniProgram: string;
  operations: string;
  /** The same for who prints on a network's printers. */
  printProgram: string;
  printPage: string;
};

export type Settings = {
  edition: Edition;
  endpoints: Endpoints;
  /** The administrator of every device, and the password with which devices leave the factory. */
  deviceAdminUser: string;
  deviceFactoryPassword: string;
  /** What a new Wi-Fi begins with: one of a scene's own, and one that is added in its editors. */
  newWifiPassword: string;
  newItemWifiPassword: string;
  /** The key under which passwords travel to devices; the devices hold the same. */
  deviceKey: string;
  /** The pass phrase of the wireless bridges' own link. */
  bridgePassPhrase: string;
  /** The application's id at the social login service. */
  ovraAppID: string;
  ovraOneKeyAppName: string;
  pushKey: string;
  /** Where a phone counts what is used: an address that speaks as PostHog does, and our key there; empty: nowhere. */
  analyticsAddress: string;
  analyticsKey: string;
  /** Address to which a device may be told to report for demonstrations; empty: not offered. */
  demoCwmpUrl: string;
  /** Where managed switches are told to report; empty: to the cloud's own address. */
  cwmpUrl: string;
  /** The class of gateways that can't be set up for a kind of place; empty: all can. */
  gatewayWithoutScenes: string;
  /** The account whose settings page shows what only developers need. */
  developerAccount: string;
  /** The telephone line for customers; empty: not shown. */
  serviceHotline: string;
  /** A page that shows a place on a map, with `{place}` for its name; empty: places are shown in words. */
  mapPage: string;
  /** What is left out lies below the cloud's web pages. */
  webPages: Partial<WebPages>;
};

type Given = Partial<Omit<Settings, 'endpoints'>> & { endpoints?: Partial<Endpoints>; simulator?: string };

/** What development uses: one simulator stands for the cloud, and the devices are the simulated ones. */
export const developmentSettings = (simulator: string): Settings => ({
  edition: 'intl',
  endpoints: {
    kestro: 'http://192.168.110.1',
    kestro254: 'http://192.168.110.254',
    nimbo: `${simulator}/cloud/cx`,
    nimboIntl: `${simulator}/cloud/cx`,
    nimboAS: `${simulator}/cloud/cx`,
    nimboEU: `${simulator}/cloud/cx`,
    nimboRU: `${simulator}/cloud/cx`,
    nimboRealserver: `${simulator}/cloud/cx`,
    nimbo4: `${simulator}/cloud4`,
    nimbo4Intl: `${simulator}/cloud4`,
    nimbo4AI: `${simulator}/cloud4/ai`,
    nimbo4AIIntl: `${simulator}/cloud4/ai`,
    nimboWeb: `${simulator}/pages`,
    nimboPingBridge: '198.51.100.10',
    perfHost: `${simulator}/cloud`,
    s2b2c: `${simulator}/pages`,
    trueName: `${simulator}/cloud/office`,
    countryTest: `${simulator}/cloud/country`,
    privacyUrl: `${simulator}/pages/privacy`,
    room: simulator,
  },
  deviceAdminUser: 'admin',
  deviceFactoryPassword: 'pelvo',
  newWifiPassword: '40271935',
  newItemWifiPassword: '73519240',
  deviceKey: 'development-device-key',
  bridgePassPhrase: 'development-bridge-phrase',
  ovraAppID: 'development-app-id',
  ovraOneKeyAppName: 'development-app',
  pushKey: 'development-push-key',
  analyticsAddress: '',
  analyticsKey: '',
  demoCwmpUrl: '',
  cwmpUrl: '',
  gatewayWithoutScenes: '',
  developerAccount: '17302648819',
  serviceHotline: '+1 555 0100',
  mapPage: '',
  webPages: {},
});

const optional = new Set([
  'room',
  'analyticsAddress',
  'analyticsKey',
  'demoCwmpUrl',
  'cwmpUrl',
  'gatewayWithoutScenes',
  'developerAccount',
  'serviceHotline',
  'mapPage',
  'webPages',
]);

const given = (): Given => {
  const page = (globalThis as { __SETTINGS__?: Given }).__SETTINGS__;
  return page ?? JSON.parse(process.env.EXPO_PUBLIC_SETTINGS || '{}');
};

const read = (): Settings => {
  const { simulator, ...own } = given();
  const base =
    simulator || __DEV__
      ? developmentSettings(simulator ?? 'http://localhost:5066')
      : ({ edition: 'intl', endpoints: {} } as Settings);
  return { ...base, ...own, endpoints: { ...base.endpoints, ...own.endpoints } };
};

/** Read these when a function runs: tests point them at a simulator of their own. */
export const settings: Settings = read();

export const configure = (change: Partial<Settings>) => Object.assign(settings, change);

/** The names of the settings that a build for customers was not given. */
export const missingSettings = (): string[] => {
  const all = developmentSettings('');
  const lacking = (wanted: object, found: object, prefix = '') =>
    Object.keys(wanted)
      .filter((name) => !optional.has(name) && !(found as Record<string, unknown>)[name])
      .map((name) => prefix + name);
  return [...lacking(all, settings), ...lacking(all.endpoints, settings.endpoints, 'endpoints.')];
};
