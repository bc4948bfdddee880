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
import { phoneUpgradesOf } from '#/model/devices/phoneUpgrades';
import { isRestarting } from '#/model/devices/sentAway';
import { placeOf } from '#/model/switch/portPlace';
import { checkEditDeviceName } from '#/model/validators';
import { feedsPhone } from '../switch/feedsPhone';
import { type Feed, findFeed } from '../switch/findFeed';
import { followRestart, removeDevice, renameDevice, restartDevice, roleOf } from './deviceActions';
import { type DevicePage, navigationToDevDetail } from './devicePage';
import { mayAct } from './mayChange';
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

/**
 * Returns a function that asks for another name for the device, and saves it. Only through the cloud (`fromNimbo`) can
 * a device be renamed while it is offline. `name`: the present one.
 */
const useRename = (page: DevicePage, name: string, isOnline: boolean) => {
  const t = I18n.t;
  const { item, fromNimbo, index, cb } = page;
  const selfKey = [...deviceKey(page), 'self'];
  const write = useWrite(async (newName: string) => {
    await renameDevice(page, newName);
    item.aliasName = newName;
    // A read that is under way would bring back the old name.
    await queryClient.cancelQueries({ queryKey: selfKey });
    queryClient.setQueryData<DeviceRecord>(selfKey, (device = item) => ({ ...device, aliasName: newName }));
    cb?.(newName, index);
  }, []);
  const rename = async () => {
    if (!(await mayAct(page))) return;
    if (!fromNimbo && !isOnline) return void refuse(t('netInfo.notUpdateDevName'));
    askName({
      title: t('netInfo.updateDevName'),
      id: item.serialNumber,
      name,
      check: (typedName) => checkEditDeviceName(typedName, name),
      onConfirm: write.run,
    });
  };
  return { rename, isRenaming: write.isBusy };
};

/** Asks whether to restart the device `name`. `buttonText`: the label of the button that calls `onPress`. */
const askToRestart = (name: string, message: string, buttonText: string, onPress: () => void) =>
  ask({
    title: I18n.t('devDetail.restartTitle', { name }),
    message,
    buttons: [
      { text: I18n.t('common.cancel'), style: 'cancel' },
      { text: buttonText, onPress },
    ],
  });

/**
 * Returns a function that finds the port which powers an offline device, and asks whether to cut the power there
 * (`cutPower`), which restarts the device. If only the switch is found, offers to open the switch's page; if nothing is
 * found, says so.
 */
const useFeedSearch = (page: DevicePage, name: string, cutPower: (feed: Required<Feed>) => void) => {
  const t = I18n.t;
  const { network, item } = page;
  return useWrite(
    async () => {
      const riskOptions = { timeoutMs: RISK_TIMEOUT_MS, serialNumber: item.serialNumber };
      // `risk`: a warning if the device may be installing firmware.
      const [feed, risk] = await Promise.all([findFeed(page), upgradeRisk(network, riskOptions)]);
      return { feed, risk };
    },
    [],
    ({ feed, risk }) => {
      if (!feed) return void refuse(sentences(t('devDetail.noFeed', { name }), risk));
      // `host`: the switch to which the device is connected.
      const { host, port } = feed;
      const names = { name, host: getDeviceName(host.item) };
      if (port) {
        const message = sentences(t('devDetail.restartByPort', { ...names, port: placeOf(port) }), risk);
        return void askToRestart(name, message, t('devDetail.restart'), () => cutPower({ host, port }));
      }
      const openSwitch = () => void navigationToDevDetail(network, host.item, true);
      askToRestart(name, sentences(t('devDetail.portUnknown', names), risk), t('devDetail.openSwitch'), openSwitch);
    },
  );
};

/**
 * Returns a function that restarts the device once the user has agreed, and whether it is still restarting. Says when
 * the device is back, or that it isn't. If the device is offline, searches the port that powers it, and offers to cut
 * the power there, which only the cloud can do (`fromNimbo`).
 */
const useRestart = (page: DevicePage, device: DeviceRecord, name: string, isOnline: boolean) => {
  const t = I18n.t;
  const { network, item, fromNimbo } = page;
  const key = deviceKey(page);
  // Follows a restart, also one that began before the page was opened.
  const run = useRun(
    [...key, 'restart'],
    () => followRestart(page),
    RESTART_POLL_MS,
    ({ isLost, isIgnored }) => {
      void queryClient.invalidateQueries({ queryKey: key });
      if (isIgnored) refuse(t('devDetail.notRestarted', { name }));
      else if (!isLost) toast.success(t('devDetail.isBack', { name }));
      // On site the phone may have lost its Wi-Fi with the device, and joined another one.
      else void mayAct(page, () => true).then((isInReach) => isInReach && refuse(t('devDetail.notBack', { name })));
    },
  );
  const write = useWrite((feed?: Required<Feed>) => restartDevice(page, feed), [...key, 'restart'], undefined, {
    name: `restart ${item.serialNumber}`,
  });
  const search = useFeedSearch(page, name, write.run);

  /**
   * Asks before the device restarts, and says what that means for the users of the network. Searches its port if it is
   * offline.
   */
  const restart = async () => {
    if (!(await mayAct(page))) return;
    if (!isOnline) return search.run();
    const effect = t(effects[roleOf(item)] ?? 'devDetail.restartOther');
    // The phone loses its own connection, too.
    const cutsPhone = item.isDirect || feedsPhone(page);
    const askWith = (risk: string) => {
      const message = sentences(effect, cutsPhone && t('devDetail.restartDirect'), risk);
      return askToRestart(name, message, t('devDetail.restart'), () => write.run());
    };
    // A switch supplies others with power.
    if (roleOf(item) === 'SWITCH') await askWithRisk(network, askWith);
    // While a device still writes the firmware that the phone has brought it, it seems to be online as usual.
    else askWith(phoneUpgradesOf(network).includes(item.serialNumber) ? t('deviceUpdate.keepPower') : '');
  };
  return {
    restart,
    /** If an access point is offline, the cloud can cut the power of its port. */
    mayRestart: isOnline || (fromNimbo && isOf(item.productType, 'AP')),
    isFinding: search.isBusy,
    /** Until the device is back. An earlier run of the application may have restarted it, or the whole network. */
    isRestarting: write.isBusy || !!run.data?.isRunning || isRestarting(device),
  };
};

/** Returns a function that removes the device from its network once the user has agreed, and closes the page. */
const useRemoval = (page: DevicePage, name: string) => {
  const t = I18n.t;
  const { item, fromNimbo, parentRefresh } = page;
  const write = useWrite(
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
    if (!(await mayAct(page))) return;
    ask({
      title: t('devDetail.removeTitle', { name }),
      message: t('devDetail.removeText'),
      buttons: [
        { text: t('devDetail.think'), style: 'cancel' },
        { text: t('devDetail.remove'), style: 'danger', onPress: write.run },
      ],
    });
  };
  return { remove, isRemoving: write.isBusy };
};

/** Returns the name of a page's device, and what can be done with the device. */
export const useDeviceActions = (page: DevicePage) => {
  const device = useDevice(page).data ?? page.item;
  const { devname: name, online } = transformDeviceInfo(device, page.fromNimbo);
  const isOnline = online === 'ON';
  return {
    name,
    ...useRename(page, name, isOnline),
    ...useRestart(page, device, name, isOnline),
    ...useRemoval(page, name),
  };
};
