import type { ImageSourcePropType } from 'react-native';
import { WIRELESS_ROUTER_GATEWAY_MODEL } from '#/core/productTypes';
import { CHASSIS_SWITCH_MODELS, modelsByType } from './models';

const images = {
  apCeiling: require('../../../src/images/devices/apCeiling.png'),
  apWall: require('../../../src/images/devices/apWall.png'),
  bridge: require('../../../src/images/devices/bridge.png'),
  controller: require('../../../src/images/devices/controller.png'),
  controllers: require('../../../src/images/devices/controllers.png'),
  gateway: require('../../../src/images/devices/gateway.png'),
  gatewayRack: require('../../../src/images/devices/gatewayRack.png'),
  gatewayWifi: require('../../../src/images/devices/gatewayWifi.png'),
  gateways: require('../../../src/images/devices/gateways.png'),
  homeBridge: require('../../../src/images/devices/homeBridge.png'),
  homeRouter: require('../../../src/images/devices/homeRouter.png'),
  homeRouterMesh: require('../../../src/images/devices/homeRouterMesh.png'),
  homeRouterTower: require('../../../src/images/devices/homeRouterTower.png'),
  internet: require('../../../src/images/devices/internet.png'),
  noInternet: require('../../../src/images/devices/noInternet.png'),
  switchChassis: require('../../../src/images/devices/switchChassis.png'),
  switchLarge: require('../../../src/images/devices/switchLarge.png'),
  switchSmall: require('../../../src/images/devices/switchSmall.png'),
  switches: require('../../../src/images/devices/switches.png'),
  unknown: require('../../../src/images/devices/unknown.png'),
  virtualSwitch: require('../../../src/images/devices/virtualSwitch.png'),
  wirelessRouter: require('../../../src/images/devices/wirelessRouter.png'),
} satisfies Record<string, ImageSourcePropType>;

const { VUX, GATEWAY, KIV, AP, HUX, DUX, HUZ, AC, ZOQ, LOQ, FEP, SWITCH, PYK, WIM, PEQ } = modelsByType;
type Image = keyof typeof images;

const home = (models: readonly string[], deviceClass: 'PEQ' | 'WIM', image: Image) =>
  models.map((model) => [model, { commonType: 'QO', deviceClass, source: images[image] }] as const);
const modelsOfLine = (line: string) => PEQ.filter((model) => model.startsWith(line));

/** The home routers by model. */
export const wimDevImgMap = new Map([
  ...home(modelsOfLine('ZO-E'), 'PEQ', 'homeRouter'),
  ...home(modelsOfLine('ZO-M'), 'PEQ', 'homeRouterMesh'),
  ...home(modelsOfLine('ZO-S'), 'PEQ', 'homeRouterTower'),
  ...home(WIM, 'WIM', 'homeBridge'),
]);

const show = (models: readonly string[], image: Image) =>
  models.map((model) => [model, { source: images[image] }] as const);
const switches = [...LOQ, ...FEP, ...SWITCH];
const hasManyPorts = (model: string) => Number(/\d+/.exec(model)?.[0]) % 100 > 10;

/** All other models, and the names that stand for groups and for what is not known. */
export const deviceTypeAll = new Map<string, { source: ImageSourcePropType }>([
  ...show(VUX, 'gateway'),
  ...show([WIRELESS_ROUTER_GATEWAY_MODEL], 'gatewayWifi'),
  ...show(GATEWAY, 'gatewayRack'),
  ...show([...KIV, ...AP], 'apCeiling'),
  ...show(HUX, 'apWall'),
  ...show([...DUX, ...HUZ, ...AC], 'controller'),
  ...show(ZOQ, 'wirelessRouter'),
  ...show(switches, 'switchSmall'),
  ...show(switches.filter(hasManyPorts), 'switchLarge'),
  ...show(CHASSIS_SWITCH_MODELS, 'switchChassis'),
  ...show(PYK, 'bridge'),
  ...show(['gwLayer'], 'gateways'),
  ...show(['acLayer'], 'controllers'),
  ...show(['switchLayer', 'default-LOQ'], 'switches'),
  ...show(['virtual-LOQ'], 'virtualSwitch'),
  ...show(['AP_default'], 'apCeiling'),
  ...show(['VU_default'], 'gateway'),
  ...show(['unknown'], 'unknown'),
]);

export const internetPicture = (online: boolean): ImageSourcePropType => images[online ? 'internet' : 'noInternet'];
