import { lazyScreen } from '#/core/lazyScreen';

export type { NoiseChannelUtil } from './blocks/noiseChannelUtil';
export { atRouter } from './common/access';
export { type DeviceTarget as Target, removeDevice } from './common/deviceActions';
export { type DevicePage, navigationToDevDetail, navigationToGetRoute } from './common/devicePage';
export { loginRouter } from './common/loginRouter';
export { type Radios, readRadios } from './common/readRadios';

/** The page of a home's router or node. `clients` draws its clients. */
export const HomeRouterPage = lazyScreen(() => import('./gateway/HomeRouterPage'));
export type { OwnClients } from './gateway/HomeRouterPage';
/** Sets whether other routers may join this one. */
export const MeshSwitch = lazyScreen(async () => ({ default: (await import('./gateway/Mesh')).Mesh }));
