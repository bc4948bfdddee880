import { onNetworkWifi } from '#/components/network/onNetworkWifi';
import { tell } from '#/components/overlay/tell';
import { appEvents } from '#/core/events';
import { currentNav, navigateByName } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { callInTenant } from '#/services/cloud/tenants';
import { getVlanMode, type VlanMode } from '#/services/switch/cloud/vlans';
import { loqGetVlanMode } from '#/services/switch/loq/loqVlans';
import { type RouteAbility, type SwitchPort, type SwitchSlot, switchCodes } from '#/services/switch/SwitchPort';
import { askSwitch } from './askSwitch';

/** What a switch's page opens its tools with. */
export type SwitchScreenParams = {
  title?: string;
  network: NetworkRecord;
  /** The switch, with its login on site. */
  item: DeviceRecord & { ip?: string; kestroUserToken?: string };
  /** The panel, board by board. */
  portList: SwitchSlot[];
  fromNimbo: boolean;
  /** A smart switch; otherwise a managed one. */
  isLoq: boolean;
  isFep: boolean;
  productType?: string;
  routeAbility?: RouteAbility;
  /** The port from which the tool was opened. */
  selAliasData?: SwitchPort;
};

const PAGE = 'DevDetailInfo';

type PageParams = { onPressRefsh?: (kind?: string, delay?: number, text?: string) => unknown };

const pageParams = () =>
  currentNav()?.routes.find(({ routeName }) => routeName === PAGE)?.params as PageParams | undefined;

/** Has the switch's page find the switch and read it again, as after a change of its address. */
export const refreshSwitch = async (): Promise<void> => void (await pageParams()?.onPressRefsh?.());

/** What was changed, and the event by which the switch's page says that it has read it again. */
const events = {
  portSet: 'triggerSuccessPort',
  bzSet: 'triggerSuccessBz',
  vlanSet: 'triggerSuccessVlan',
  vlanDel: 'triggerSuccessVlanDel',
  longSet: 'triggerSuccessLongSet',
  mediaTypeSet: 'triggerSuccessMediaTypeSet',
  aggregationSet: 'triggerSuccessAggregationSet',
  aggregationDel: 'triggerSuccessAggregationDel',
} as const;

export type SwitchChange = keyof typeof events;

/** A switch takes a few seconds until it shows what was written. */
const DELAY = 5000;

/** Has the switch's page read the ports anew, without a word: the tool that has changed them has no need to wait. */
export const renewPorts = (): void => void pageParams()?.onPressRefsh?.('', DELAY, '');

/** Has the switch's page read the change. Gives whether it could; false also when that page has gone. */
export const reportSwitchChange = (kind: SwitchChange): Promise<boolean> =>
  new Promise((resolve) => {
    const refresh = pageParams()?.onPressRefsh;
    if (!refresh) return resolve(false);
    const listener = appEvents.addListener<{ isTriggerSuccess: boolean }>(events[kind], ({ isTriggerSuccess }) => {
      listener.remove();
      resolve(isTriggerSuccess);
    });
    refresh(kind, DELAY);
  });

/** The page's side of it: once for each change that was reported, also when the reading failed. */
export const answerSwitchChange = (kind: SwitchChange, isTriggerSuccess: boolean) =>
  appEvents.emit(events[kind], { isTriggerSuccess });

/** Leads back to the switch's page, from however far. */
export const toSwitchPage = () => navigateByName(PAGE, pageParams());

/** For a switch that can't be reached on site: the phone has left the Wi-Fi, or the switch has a new address. */
export const processError = async (network: NetworkRecord) => {
  if (!(await onNetworkWifi(network))) return toSwitchPage();
  const reload = () => {
    pageParams()?.onPressRefsh?.();
    toSwitchPage();
  };
  tell('switch.reminder', I18n.t('switch.swAddrChangeTip'), [{ text: I18n.t('common.gotit'), onPress: reload }]);
};

/** Whether the switch's VLANs are managed; "onlyRead" when the cloud lets this user only look, undefined when unknown. */
export const _getVlanMode = async ({
  network,
  item,
  fromNimbo,
  isLoq,
}: Pick<SwitchScreenParams, 'network' | 'item' | 'fromNimbo' | 'isLoq'>): Promise<
  VlanMode | 'onlyRead' | undefined
> => {
  if (fromNimbo) {
    const { code, data } = await callInTenant(network, () => getVlanMode(item.serialNumber));
    return code === switchCodes.readOnly ? 'onlyRead' : code === 0 ? data : undefined;
  }
  // A managed switch knows no other mode.
  if (!isLoq) return 'MANAGE';
  const { code, data } = await askSwitch({ network, item }, loqGetVlanMode);
  if (code === switchCodes.unreachable) await processError(network);
  if (code !== 0) return undefined;
  return data?.mode === '1' ? 'MANAGE' : 'FOOL';
};
