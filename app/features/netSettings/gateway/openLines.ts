/*
 * Sends the user to one of three pages for Internet lines, chosen by the class, type and software
 * version of the network's first gateway device.
 */
import { judgeNewVersion } from '#/core/helpers/version';
import { navigate } from '#/core/navigation';
import { isKumaKov } from '#/model/catalog/deviceKinds';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** Opens the page of the network's Internet lines that fits its gateway. */
export const openLines = (network: NetworkRecord, fromNimbo: boolean): void => {
  const { productType = '', productClass = '', softwareVersion } = network.gwLayerDevices?.[0] ?? {};
  const hasSeveral = ['VUX', 'ZOQ'].includes(productType) && judgeNewVersion(softwareVersion, 17);
  const ownPage = hasSeveral ? 'MultiWanConfig' : 'EditNetAccount';
  // The Kov test comes first, so `ownPage` counts only if it fails.
  navigate(isKumaKov(productClass, softwareVersion) ? 'KovNetConfig' : ownPage, { network, fromNimbo });
};
