import { toast } from '#/core/helpers/toast';
import { judgeNewVersion } from '#/core/helpers/version';
import { overlays } from '#/core/overlays';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { callInTenant } from '#/services/cloud/tenants';
import { createMasterDeviceWebTunnel, getNetworkMasters } from '#/services/cloud/webTunnels';
import { type Fields, type PageHost, textOf } from './PageHost';
import { pageService } from './pageServices';

/** The record on this phone, whatever the page says of the network. */
const findNetwork = ({ lnid, name }: Fields) => {
  const network = networkStore.queryNetwork().find((each) => each.lnid === lnid);
  if (!network) toast.showCenterTips(I18n.t('components.noFindNet', { name: textOf(name) }), 3000);
  return network;
};

const upgrade = async (network: NetworkRecord) => {
  const process = pageService('deviceUpgradeProcess');
  if (!process) return toast.showCenterTips(I18n.t('components.notOfferedHere'));
  trackEvent(eventRecords.evClickUpdateBtn);
  await process(undefined, network, true);
};

export const _onUpgradeNetPress = async (_host: PageHost, fields: Fields) => {
  const network = findNetwork(fields);
  if (network) await upgrade(network);
};

const askToUpgrade = (network: NetworkRecord) =>
  overlays.show({
    kind: 'alert',
    title: I18n.t('common.notice'),
    message: I18n.t('netInfo.mainDevVersionLower'),
    buttons: [
      { text: I18n.t('netInfo.talkNextTime'), style: 'cancel' },
      { text: I18n.t('netInfo.upgradeNow'), onPress: () => void upgrade(network) },
    ],
  });

const isNewEnough = (version = '') =>
  (version.includes('VU') && judgeNewVersion(version, 12)) || (version.includes('AP') && judgeNewVersion(version, 11));

type Outcome = { tunnel: object } | { tooOld: true } | { tip: string };

const prepare = async (network: NetworkRecord): Promise<Outcome> => {
  const cannot = (why?: string) => ({ tip: I18n.t('netInfo.notOptimizeChannel') + (why ?? '') });
  const {
    success,
    msg,
    onlineDeviceList: masters = [],
  } = await callInTenant(network, () => getNetworkMasters(network));
  if (!success) return cannot(msg);
  const [master] = masters;
  if (!master) return cannot(I18n.t('netInfo.notFoundMainDev'));
  if (masters.length > 1) return { tip: I18n.t('netInfo.multiplePhysicalNet') };
  if (!isNewEnough(master.softwareVersion)) return { tooOld: true };
  const opened = await createMasterDeviceWebTunnel(network, master.serialNumber);
  if (opened.code || !opened.deviceTunnelInfo) return cannot(opened.msg || I18n.t('netInfo.createChannelFail'));
  return { tunnel: opened.deviceTunnelInfo };
};

/** Checks the network and opens its channel optimisation through the cloud. */
export const gotoOptimizeNet = async (host: PageHost, fields: Fields) => {
  const network = findNetwork(fields);
  if (!network) return;
  if (!network.nimboGroupId) return toast.showCenterTips(I18n.t('netInfo.optimizeChannelTip'), 3000);
  host.busy(I18n.t('netInfo.loadingInfo'));
  let outcome: Outcome;
  try {
    outcome = await prepare(network);
  } catch (error) {
    outcome = { tip: I18n.t('netInfo.notOptimizeChannel') + (error as Error).message };
  } finally {
    host.busy('');
  }
  if ('tip' in outcome) toast.showCenterTips(outcome.tip, 2000);
  else if ('tooOld' in outcome) askToUpgrade(network);
  else host.open('ChannelOptimize', { network, fromNimbo: true, deviceTunnel: outcome.tunnel });
};
