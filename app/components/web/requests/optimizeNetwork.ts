import { toast } from '#/core/helpers/toast';
import { overlays } from '#/core/overlays';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { openMainDevice } from '../../network/openMainDevice';
import { type Fields, type PageHost, textOf } from './PageHost';
import { pageService } from './pageServices';

/**
 * Returns the record on this phone, whatever else the page says about the network. If there is none, tells the user so.
 */
const findNetwork = ({ lnid, name }: Fields) => {
  const network = networkStore.queryNetwork().find((otherNetwork) => otherNetwork.lnid === lnid);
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

/** Opens a tunnel to the main device. If that isn't possible, returns a tip for the user that says why. */
const openTunnel = async (network: NetworkRecord) => {
  const result = await openMainDevice(network);
  if (!('reason' in result)) return result;
  const { reason, isSeveral } = result;
  return { tip: isSeveral ? reason : I18n.t('netInfo.notOptimizeChannel', { reason }) };
};

/**
 * Opens the screen that finds better Wi-Fi channels for a network, through the cloud. If the phone doesn't have the
 * network or this can't do that, says why, or offers the upgrade that it needs.
 */
export const gotoOptimizeNet = async (host: PageHost, fields: Fields) => {
  const network = findNetwork(fields);
  if (!network) return;
  if (!network.nimboGroupId) return toast.showCenterTips(I18n.t('netInfo.optimizeChannelTip'), 3000);
  host.busy(I18n.t('netInfo.loadingInfo'));
  let outcome: Awaited<ReturnType<typeof openTunnel>>;
  try {
    outcome = await openTunnel(network);
  } catch (error) {
    outcome = { tip: I18n.t('netInfo.notOptimizeChannel', { reason: (error as Error).message }) };
  } finally {
    host.busy('');
  }
  if ('tip' in outcome) toast.showCenterTips(outcome.tip, 2000);
  else if ('tooOld' in outcome) askToUpgrade(network);
  else host.open('ChannelOptimize', { network, fromNimbo: true, deviceTunnel: outcome.tunnel });
};
