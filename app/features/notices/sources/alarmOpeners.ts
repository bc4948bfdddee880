import { Constant } from '#/core/constants/Constant';
import { toast } from '#/core/helpers/toast';
import { navigate, navigateByName } from '#/core/navigation';
import { rememberScreen } from '#/core/rememberScreen';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { navigationToGetRoute } from '#/features/devDetail';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { perpareData } from '#/model/prepare/perpareData';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { callInTenant } from '#/services/cloud/tenants';
import { getDevDetail } from '#/services/switch/cloud/care';
import type { NoticeData } from '../registry/NoticeRecord';
import { expireCurrentNotices, startVisit } from '../registry/networkNotices';
import { alarmTypes } from './alarmLogs';

export const NIMBO_WARN = 'nimboWarn';

/** Opens the page for an alarm. Returns false if there is none. */
type Opener = (network: NetworkRecord, alarm: NoticeData, navigation?: unknown) => Promise<unknown>;

const alarmOpeners = new Map<number, Opener>();

export const addNoticeNavigator = (warnType: number, opener: Opener) => void alarmOpeners.set(warnType, opener);

/** Makes the network the current one if the alarm comes from the list of all networks. */
const makeCurrent = (network: NetworkRecord, { fromGloble }: NoticeData) => {
  if (!fromGloble) return;
  const state = perpareData(network).then((reState) => ({ reState }));
  startVisit('remote', network, state);
};

const openNetwork = (network: NetworkRecord) => {
  if (!Constant.isHomeApp()) {
    return navigate('NetInfoDetailTabs', { network, localOnly: false, fromNimbo: true, isGotoHome: false });
  }
  // The first tab shows the home that was chosen last.
  const { lnid, networkName } = network;
  store.dispatch(appActions.setLastNet({ lnid, networkName }));
  navigate('Project');
};

/**
 * Opens the page of the device that an alarm names. For an alarm about a camera, the page marks the camera's port. For
 * an alarm about several DHCP servers, opens the page that protects switches from them, if there is one.
 */
const openDevice = async (network: NetworkRecord, alarm: NoticeData, device: DeviceRecord) => {
  const { warnType, identityKey, isEliminate } = alarm;
  makeCurrent(network, alarm);
  const isSnooping = warnType === alarmTypes.switchDhcp;
  // `DhcpSnooping` lists managed switches only if they are named here.
  const isNewSwitchSnList = device.productType === 'SWITCH' ? [device.serialNumber] : [];
  const isCameraPort = Constant.isIntlVersion() && warnType === alarmTypes.cameraPort && !isEliminate;
  const item = isCameraPort && identityKey ? { ...device, IPCWarnPort: identityKey } : device;
  const openPage = async () => {
    const page = await navigationToGetRoute(network, device, true);
    navigate(page, { network, fromNimbo: true, item, localOnly: false });
  };
  const snoopingParams = { network, fromNimbo: true, loqDevList: null, isNewSwitchSnList, openDevice: openPage };
  if (isSnooping && navigateByName('DhcpSnooping', snoopingParams)) return;
  if (isSnooping) tellNoPage();
  await openPage();
};

/** Says that the alarm has no page of its own, because a more general one opens. */
const tellNoPage = () => toast.showCenterTips(I18n.t('notice.noPageYet'), 3000);

/** Reads the device that an alarm names, and opens its page. */
export const _navigateToDevice = async (network: NetworkRecord, alarm: NoticeData) => {
  const { sn } = alarm;
  if (!sn) return;
  const isHere = rememberScreen();
  const reply = await callInTenant(network, () => getDevDetail(sn));
  if (!isHere()) return;
  if (!reply.success || !reply.data) return toast.showCenterTips(reply.msg);
  const { data } = reply;
  // The network's page shows access points better than their own page.
  if (data.productType === 'KIV' && alarm.fromGloble) return openNetwork(network);
  await openDevice(network, alarm, { ...data, product: data.productType } as unknown as DeviceRecord);
};

/**
 * Opens the page where an alarm can be solved: the one for its type, or else the device's or the network's. The
 * network's alarms are read again afterwards.
 */
export const _navigateFunc = async (alarm: NoticeData, navigation?: unknown) => {
  const { groupId, warnType, sn, fromGloble } = alarm;
  if (typeof groupId !== 'number') return;
  const [network] = networkStore.queryNetwork({ filter: ({ nimboGroupId }) => nimboGroupId === groupId });
  if (!network) return fromGloble ? navigate('Project') : undefined;
  const opener = alarmOpeners.get(warnType);
  if (opener && (await opener(network, alarm, navigation)) !== false) makeCurrent(network, alarm);
  else {
    if (opener) tellNoPage();
    if (sn) await _navigateToDevice(network, alarm);
    else if (fromGloble) openNetwork(network);
    else navigate('NetDevInfo', { network, fromNimbo: true });
  }
  expireCurrentNotices(NIMBO_WARN);
};
