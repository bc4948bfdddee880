import { onNetworkWifi } from '#/components/network/onNetworkWifi';
import { ask } from '#/components/overlay/ask';
import { askName } from '#/components/overlay/askName';
import { refuse } from '#/components/overlay/refuse';
import { useWrite } from '#/core/changes/useWrite';
import { getDeviceName, transformDeviceInfo } from '#/core/helpers/deviceInfo';
import { refreshNetInfoDetail } from '#/core/helpers/refreshScreens';
import { toast } from '#/core/helpers/toast';
import { back } from '#/core/navigation';
import { isOf } from '#/core/productTypes';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { queryClient } from '#/core/useRead';
import { useRun } from '#/core/useRun';
import { askWithRisk, upgradeRisk } from '#/features/upgrade';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { portLabel } from '#/model/switch/portPlace';
import { checkEditDeviceName } from '#/model/validators';
import { feedsPhone } from '../switch/feedsPhone';
import { findFeed } from '../switch/findFeed';
import { followRestart, removeDevice, renameDevice, restartDevice, roleOf } from './deviceActions';
import { type DevicePage, navigationToDevDetail } from './devicePage';
import { mayChange } from './mayChange';
import { deviceKey, useDevice } from './useDevice';

/** What a restart means for the network's users. */
const effects: Record<string, string> = {
  GATEWAY: 'devDetail.restartGateway',
  QO: 'devDetail.restartGateway',
  SWITCH: 'devDetail.restartSwitch',
};

const RESTART_POLL_MS = 4000;
/** The search for the port, which runs beside it, takes long anyway. */
const RISK_TIMEOUT_MS = 15000;

/** Renames, restarts and removes the device of a page, after a question. A restart is followed until the device is back. */
export const useDeviceActions = (page: DevicePage) => {
  const t = I18n.t;
  const { network, item, fromNimbo, index, cb, parentRefresh } = page;
  const key = deviceKey(page);
  const selfKey = [...key, 'self'];
  const { devname: name, online } = transformDeviceInfo(useDevice(page).data ?? item, fromNimbo);
  const mayAct = () => (fromNimbo ? mayChange(network) : onNetworkWifi(network));

  const renaming = useWrite(async (next: string) => {
    await renameDevice(page, next);
    item.aliasName = next;
    // A read that is under way would bring back the old name.
    await queryClient.cancelQueries({ queryKey: selfKey });
    queryClient.setQueryData<DeviceRecord>(selfKey, (device = item) => ({ ...device, aliasName: next }));
    cb?.(next, index);
  }, []);
  const rename = async () => {
    if (!(await mayAct())) return;
    if (!fromNimbo && online !== 'ON') return void refuse(t('netInfo.notUpdateDevName'));
    askName({
      title: t('netInfo.updateDevName'),
      id: item.serialNumber,
      name,
      check: (typed) => checkEditDeviceName(typed, name),
      onConfirm: renaming.run,
    });
  };

  const run = useRun(
    [...key, 'restart'],
    () => followRestart(page),
    RESTART_POLL_MS,
    ({ isLost, isIgnored }) => {
      void queryClient.invalidateQueries({ queryKey: key });
      if (isIgnored) refuse(t('devDetail.notRestarted', { name }));
      else if (!isLost) toast.success(t('devDetail.isBack', { name }));
      // On site the phone may have lost its Wi-Fi with the device, and joined another one.
      else void mayAct().then((isHere) => isHere && refuse(t('devDetail.notBack', { name })));
    },
  );
  const restarting = useWrite(
    (feed?: Parameters<typeof restartDevice>[1]) => restartDevice(page, feed),
    [...key, 'restart'],
    undefined,
    { name: `restart ${item.serialNumber}` },
  );
  const isOnline = online === 'ON';
  const askAbout = (message: string, text: string, onPress: () => void) =>
    ask({
      title: t('devDetail.restartTitle', { name }),
      message,
      buttons: [
        { text: t('common.cancel'), style: 'cancel' },
        { text, onPress },
      ],
    });
  // An offline device can't be restarted itself, but the port that powers it can.
  const findingFeed = useWrite(
    async () => {
      const reportFields = { patience: RISK_TIMEOUT_MS, serialNumber: item.serialNumber };
      const [feed, risk] = await Promise.all([findFeed(page), upgradeRisk(network, reportFields)]);
      return { feed, risk };
    },
    [],
    ({ feed, risk }) => {
      if (!feed) return void refuse(sentences(t('devDetail.noFeed', { name }), risk));
      const { host, port } = feed;
      const given = { name, host: getDeviceName(host.item) };
      if (port) {
        const message = t('devDetail.restartByPort', { ...given, port: portLabel(port) });
        return void askAbout(sentences(message, risk), t('devDetail.restart'), () => restarting.run({ host, port }));
      }
      askAbout(
        sentences(t('devDetail.portUnknown', given), risk),
        t('devDetail.openSwitch'),
        () => void navigationToDevDetail(network, host.item, true),
      );
    },
  );
  const restart = async () => {
    if (!(await mayAct())) return;
    if (!isOnline) return findingFeed.run();
    const effect = t(effects[roleOf(item)] ?? 'devDetail.restartOther');
    const cutsPhone = item.isDirect || feedsPhone(page);
    const askWith = (risk = '') =>
      askAbout(sentences(effect, cutsPhone && t('devDetail.restartDirect'), risk), t('devDetail.restart'), () =>
        restarting.run(),
      );
    // A switch supplies others with power.
    if (roleOf(item) === 'SWITCH') await askWithRisk(network, askWith);
    else askWith();
  };

  const removing = useWrite(
    async () => {
      await removeDevice(page);
      parentRefresh?.();
      refreshNetInfoDetail(fromNimbo);
    },
    [],
    () => back(),
    { name: `remove ${item.serialNumber}` },
  );
  const remove = async () => {
    if (!(await mayAct())) return;
    ask({
      title: t('devDetail.removeTitle', { name }),
      message: t('devDetail.removeText'),
      buttons: [
        { text: t('devDetail.think'), style: 'cancel' },
        { text: t('devDetail.remove'), style: 'danger', onPress: removing.run },
      ],
    });
  };

  return {
    name,
    rename,
    restart,
    remove,
    /** If an access point is offline, the cloud can cut the power of its port. */
    mayRestart: isOnline || (fromNimbo && isOf(item.productType, 'AP')),
    isFinding: findingFeed.isBusy,
    isRenaming: renaming.isBusy,
    isRemoving: removing.isBusy,
    /** Until the device is back. */
    isRestarting: restarting.isBusy || !!run.data?.isRunning,
  };
};
