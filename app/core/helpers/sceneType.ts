import { I18n } from '#/core/text/I18n';

const shortNames = new Map([
  ['VILLA', 'sceneConfig.homeShort'],
  ['HOTEL', 'sceneConfig.hotelShort'],
  ['SMB', 'sceneConfig.enterpriseOfficeShort'],
  ['EDU', 'sceneConfig.educationShort'],
  ['STORE', 'sceneConfig.monomerStoreShort'],
  ['MONITOR', 'sceneConfig.monitorShort'],
  ['DEWELLING', 'sceneConfig.residentialSiteShort'],
  ['APARTMENT', 'sceneConfig.apartmentShort'],
  ['CHAIN', 'sceneConfig.chainOrganizationShort'],
  ['SUPERMARKET', 'sceneConfig.supermarketShort'],
  ['COMMON', 'sceneConfig.commonShort'],
  ['BRIDGE', 'sceneConfig.bridgeShort'],
  ['ONLINE', 'projectV2.onlineDevice'],
  ['OTHER', 'common.other'],
]);

/** The short name of the cloud's scene type. */
export const nimboKeyMapSceneTypeName = (key?: string | null): string =>
  I18n.t(shortNames.get(key ?? '') ?? 'sceneConfig.commonShort');
