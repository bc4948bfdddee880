import { toast } from '#/core/helpers/toast';
import { navigate } from '#/core/navigation';
import { rememberScreen } from '#/core/rememberScreen';
import { I18n } from '#/core/text/I18n';
import { noteUpdated } from '#/model/devices/sentAway';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { checkUpdate, getLatestLogDetails, isRecent } from './cloudUpgradeApi';
import { isPreparing } from './preparation';

/**
 * Opens the page that fits the state of a network's firmware: the upgrade that runs or waits, the devices that can be
 * upgraded, or how the last upgrade went. `sn`: the one device that is to be upgraded; without it, all are.
 */
export const deviceUpgradeProcess = async (
  _navigation: unknown,
  network: NetworkRecord,
  fromNimbo: boolean,
  sn?: string,
): Promise<void> => {
  const target = { network, fromNimbo };
  const isHere = rememberScreen();
  const readState = async () =>
    (await isPreparing(network)) ? ({ status: 'PREPARING' } as const) : checkUpdate(network);
  const result = await readState().catch((error) => {
    console.log('the upgrade state could not be read', error);
    return { status: 'ERROR' } as const;
  });
  if (result.status === 'NEEDUPDATE' || result.status === 'NONEED') noteUpdated(network.lnid);
  if (!isHere()) return;
  if (result.status === 'ERROR') {
    toast.fail(I18n.t('notice.updateNoticeError'));
  } else if (result.status === 'NEEDUPDATE') {
    navigate('UpgradeDevice', { ...target, deviceList: result.deviceList, isScheduleJob: false, sn });
  } else if (result.status === 'NONEED') {
    const log = await getLatestLogDetails(network);
    if (!isHere()) return;
    const { failCount = 0 } = log;
    navigate(failCount > 0 && isRecent(log) ? 'UpgradeLog' : 'NoUpgrade', target);
  } else if (result.status === 'PREPARING') {
    navigate('Upgrading', target);
  } else if (result.isScheduleUpgrade) {
    navigate('UpgradeDevice', { ...target, isScheduleJob: true });
  } else {
    navigate('Upgrading', { ...target, jobUniqueId: result.jobUniqueId });
  }
};
