export type Edition = 'default' | 'intl' | 'homeDefault' | 'homeIntl';

/** Addresses of the cloud and the devices. In production each of the cloud's may be a host of its own. */
export type Endpoints = {
  /** A device's local web API at its two default management addresses. */
  kestro: string;
  kestro254: string;
  /** The cloud service for domestic and for international accounts. */
  nimbo: string;
  nimboIntl: string;
  /** Where reports on a delivered network are fetched: in Asia, Europe and Russia. */
  nimboAS: string;
  nimboEU: string;
  nimboRU: string;
  /** The same for all other international accounts, such as `https://cloud.example.com/cx`. */
  nimboRealserver: string;
  /** The cloud's version-4 platform. */
  nimbo4: string;
  nimbo4Intl: string;
  /** Its service for accounts. */
  nimbo4AI: string;
  nimbo4AIIntl: string;
  /** The cloud's web site. */
  nimboWeb: string;
  /** An IP address of the cloud. If it answers a ping, there is Internet. */
  nimboPingBridge: string;
  /** Collects how long things take, and how phones roam between access points, such as `https://log.example.com`. */
  perfHost: string;
  /** The web pages for partners, with films and courses, such as `https://partners.example.com`. */
  s2b2c: string;
  /** The back office, with users' real names and what the maker publishes, such as `https://office.example.com/api`. */
  trueName: string;
  /** Guesses the phone's country: `https://where.example.com/country` answers `{"country": "Thailand"}`. */
  countryTest: string;
  privacyUrl: string;
  /** The simulator of the phone's surroundings; empty on a real phone. */
  room: string;
};

/** Web addresses outside the cloud's services. */
export type WebPages = {
  /** The address by which iOS returns from WeChat to the application. */
  universalLink: string;
  /** The application's picture, for shared cards without one. */
  applicationPicture: string;
  /** The maker's picture, for shared cards. */
  makerPicture: string;
  /** The application's download page. The code for friends and cards without a link open it. */
  download: string;
  /** The cloud's web sites by continent. */
  sites: { EU: string; RU: string; AS: string };
  /** The customer-service chat. */
  chat: string;
  /** The application's account number there. */
  chatAccount: string;
  /** The after-sales service. */
  repair: string;
  /** Articles that the maker publishes. */
  aboutArticle: string;
  knowledgeArticle: string;
  teachingArticle: string;
  /** The maker's shop. */
  shop: string;
  /** The page of the film that helps home owners to choose. */
  helpFilm: string;
  /** The folder of the films for the international edition. */
  films: string;
  /** The base of the short links by which an owner takes over his network. */
  shortLinks: string;
  /** The site where visitors of partners' events sign up and answer. */
  partnerSite: string;
  /** The owners' program within WeChat. */
  miniProgram: string;
  /** The page that opens where that program can't. */
  operations: string;
  /** The program within WeChat for a network's printers. */
  printProgram: string;
  /** The page that opens where that program can't. */
  printPage: string;
};

export type Settings = {
  edition: Edition;
  endpoints: Endpoints;
  /** The administrator's account on every device. */
  deviceAdminUser: string;
  /** The password with which devices leave the factory. */
  deviceFactoryPassword: string;
  /** The first password of a Wi-Fi that a scene brings. */
  newWifiPassword: string;
  /** The first password of a Wi-Fi that the user adds to a scene. */
  newItemWifiPassword: string;
  /** Encrypts passwords on their way to devices, which have the same key. */
  deviceKey: string;
  /** The pass phrase of the wireless bridges' own link. */
  bridgePassPhrase: string;
  /** The application's id for the login with WeChat. */
  ovraAppID: string;
  ovraOneKeyAppName: string;
  pushKey: string;
  /** A PostHog server that counts what is used; empty: nothing is counted. */
  analyticsAddress: string;
  /** The application's key there. */
  analyticsKey: string;
  /** Address to which a device may be told to report for demonstrations; empty: not offered. */
  demoCwmpUrl: string;
  /** Where managed switches are told to report; empty: to the cloud's own address. */
  cwmpUrl: string;
  /** The class of gateways that can't be set up for a scene; empty: all can. */
  gatewayWithoutScenes: string;
  /** The account whose settings page shows what only developers need. */
  developerAccount: string;
  /** The telephone line for customers; empty: not shown. */
  serviceHotline: string;
  /** A page that shows a place on a map, with `{place}` for its name; empty: places are shown in words. */
  mapPage: string;
  /** Pages that are left out are found below the cloud's web pages. */
  webPages: Partial<WebPages>;
};

/** The settings of a build or a page. With `simulator`, its address, all others may be left out. */
type GivenSettings = Partial<Omit<Settings, 'endpoints'>> & { endpoints?: Partial<Endpoints>; simulator?: string };

/**
 * Returns the settings for development, where one simulator, at the address `simulator`, stands in for the cloud and
 * the devices.
 */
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

const optionalSettings = new Set([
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

/** Returns the settings that the web page brings, or else those of the build. */
const givenSettings = (): GivenSettings => {
  const { __SETTINGS__: pageSettings } = globalThis as { __SETTINGS__?: GivenSettings };
  return pageSettings ?? JSON.parse(process.env.EXPO_PUBLIC_SETTINGS || '{}');
};

/** Fills up the given settings with those for development, except in a build for customers. */
const readSettings = (): Settings => {
  const { simulator, ...given } = givenSettings();
  const defaults =
    simulator || __DEV__
      ? developmentSettings(simulator ?? 'http://localhost:5066')
      : ({ edition: 'intl', endpoints: {} } as Settings);
  return { ...defaults, ...given, endpoints: { ...defaults.endpoints, ...given.endpoints } };
};

/** Read them when a function runs, not when a module loads: tests change them. */
export const settings: Settings = readSettings();

export const configure = (change: Partial<Settings>) => Object.assign(settings, change);

/** Returns the names of settings that a build for customers lacks. */
export const missingSettings = (): string[] => {
  const missingIn = (values: object, allNames: string[]) =>
    allNames.filter((name) => !optionalSettings.has(name) && !(values as Record<string, unknown>)[name]);
  const allSettings = developmentSettings('');
  return [
    ...missingIn(settings, Object.keys(allSettings)),
    ...missingIn(settings.endpoints, Object.keys(allSettings.endpoints)).map((name) => `endpoints.${name}`),
  ];
};
