import { Constant } from '#/core/constants/Constant';
import { toast } from '#/core/helpers/toast';
import { judgeNewVersion } from '#/core/helpers/version';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { isKumaApOnline, isVanloApOnline } from '#/model/catalog/deviceKinds';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { cloudOptimisation } from '../cloud/cloudOptimisation';

const MIN_GENERATION = 12;

const obstacle = ({ masterList = [] }: NetworkRecord) => {
  const [master, ...otherDevices] = masterList.filter(isOnlineNow);
  if (!master) return 'NetInfoDetail.mainDeviceOfflineNotice';
  if (otherDevices.length) return 'NetInfoDetail.tooManyMainDeviceNotice';
  return judgeNewVersion(master.softwareVersion, MIN_GENERATION) ? undefined : 'NetInfoDetail.lowVersionNotice';
};

/** Opens the optimisation that the network's one main device carries out, or says why it can't. */
export const openChannels = (network: NetworkRecord, fromNimbo: boolean) => {
  const reason = obstacle(network);
  if (reason) toast.showCenterTips(I18n.t(reason), 3000);
  else navigate('ChannelOptimize', { network, fromNimbo });
};

/** In the international edition the cloud itself finds better channels for the kuma access points. */
export const isLeftToCloud = (network: NetworkRecord): boolean => Constant.isIntlVersion() && isKumaApOnline(network);

/** Returns what opens the network's channel tool. */
export const optimisationOpenerFor = async (network: NetworkRecord, fromNimbo: boolean): Promise<() => void> => {
  if (!isLeftToCloud(network)) return () => openChannels(network, fromNimbo);
  if (isVanloApOnline(network)) return () => navigate('MixOptimizeHome', { network, fromNimbo });
  return cloudOptimisation(network);
};
