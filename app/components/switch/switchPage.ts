import { onNetworkWifi } from '#/components/network/onNetworkWifi';
import { tell } from '#/components/overlay/tell';
import { HalfMade, NothingSent, Unanswered } from '#/core/changes/ensureSuccess';
import { appEvents } from '#/core/events';
import { back, currentNav, hasUnsavedWork, type NavRoute } from '#/core/navigation';
import { overlays } from '#/core/overlays';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { OffWifi } from '#/model/switch/atSwitch';
import { carriedVlansOf, type VlanForm } from '#/model/switch/portVlans';
import type { SwitchTarget } from '#/model/switch/SwitchTarget';
import { readVlanMode, type VlanManagement } from '#/model/switch/vlans';
import type { RouteAbility, SwitchPort, SwitchSlot } from '#/services/switch/SwitchPort';
import { numExTora } from '#/services/switch/vlanText';

/** The parameters that a switch's page passes to its tools. */
export type SwitchScreenParams = SwitchTarget & {
  title?: string;
  /** The panel, board by board. */
  portList: SwitchSlot[];
  isFep: boolean;
  productType?: string;
  routeAbility?: RouteAbility;
  /** The port from which the tool was opened. */
  selAliasData?: SwitchPort;
};

const SWITCH_PAGE = 'DevDetailInfo';

type Numbered = { item: Pick<SwitchTarget['item'], 'serialNumber'> };

type PageParams = Numbered & {
  onPressRefsh?: (kind?: string, delay?: number) => unknown;
  amendPort?: (port: number, change: Partial<SwitchPort>) => void;
};

/** Returns the index of the switch's page among the open screens. The page of another device may be below it. */
const indexOfPage = (routes: NavRoute[]) => routes.findLastIndex(({ routeName }) => routeName === SWITCH_PAGE);

const pageParams = () => {
  const { routes = [] } = currentNav() ?? {};
  return routes[indexOfPage(routes)]?.params as PageParams | undefined;
};

/** Returns whether the page of this switch is open: by now, the user may have opened that of another. */
const isPageOpen = ({ item }: Numbered) => pageParams()?.item.serialNumber === item.serialNumber;

/** Makes the switch's page find the switch and read it again, as after a change of its address. */
export const refreshSwitch = async (): Promise<void> => void (await pageParams()?.onPressRefsh?.());

/** Shows new settings of a port on the switch's page until it has read them again. */
export const showPort = (device: Numbered, { port }: SwitchPort, settings: Partial<SwitchPort>): void => {
  if (isPageOpen(device)) pageParams()?.amendPort?.(port, settings);
};

/** Shows new VLANs in the same way, because tools begin with what the page shows. */
export const showVlans = (device: Numbered, ports: SwitchPort[], form: VlanForm): void => {
  const { isTrunk, vlan } = form;
  const change = isTrunk
    ? ({ type: 'Trunk', vlan, vlanList: numExTora(carriedVlansOf(form)) } as const)
    : ({ type: 'Access', vlan, vlanList: `${vlan}` } as const);
  for (const port of ports) showPort(device, port, change);
};

/** For each kind of change, the event by which the switch's page reports that it has read it. */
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

/** A switch reports a change only after a few seconds. */
const READ_DELAY_MS = 5000;

/** Makes the switch's page read the ports again, without a message, as the tool doesn't wait for it. */
export const renewPorts = (): void => void pageParams()?.onPressRefsh?.('sent', READ_DELAY_MS);

/** Makes the switch's page read a change. Returns false if it couldn't, or if the page is closed. */
export const reportSwitchChange = (kind: SwitchChange): Promise<boolean> =>
  new Promise((resolve) => {
    const refresh = pageParams()?.onPressRefsh;
    if (!refresh) return resolve(false);
    const listener = appEvents.addListener<{ isTriggerSuccess: boolean }>(events[kind], ({ isTriggerSuccess }) => {
      listener.remove();
      resolve(isTriggerSuccess);
    });
    refresh(kind, READ_DELAY_MS);
  });

/** Called by the switch's page once for each reported change, also if reading it failed. */
export const answerSwitchChange = (kind: SwitchChange, isTriggerSuccess: boolean) =>
  appEvents.emit(events[kind], { isTriggerSuccess });

/** Closes all screens above the switch's page. */
export const backToSwitchPage = (): void => {
  // Doesn't ask about unsaved changes: they can't be sent any more.
  const { routes = [] } = currentNav() ?? {};
  const index = indexOfPage(routes);
  const lowestTool = index < 0 ? undefined : routes[index + 1];
  if (lowestTool) back(lowestTool);
};

/**
 * Says why a switch can't be reached on site: the phone has left the Wi-Fi, or the switch has a new address.
 * `changeText`: what became of a change, if the user made one. `isSaving`: a form was being saved. If only the Wi-Fi is
 * missing, that form and any other with unsaved changes stay open, and the user can save them once the phone is back.
 */
const tellReason = async (network: NetworkRecord, changeText: string, isSaving: boolean) => {
  if (!(await onNetworkWifi(network))) {
    if (!isSaving && !hasUnsavedWork()) return backToSwitchPage();
    if (changeText) tell('switch.reminder', changeText);
    return;
  }
  const reload = () => {
    pageParams()?.onPressRefsh?.();
    backToSwitchPage();
  };
  const message = sentences(changeText, I18n.t('switch.swAddrChangeTip'));
  // After a failed change, the page also fails to read the switch. One dialog is enough.
  if (overlays.list().some(({ entry }) => entry.kind === 'alert')) return;
  tell('switch.reminder', message, [{ text: I18n.t('common.gotit'), onPress: reload }]);
};

/**
 * Returns whether the error means that the switch doesn't answer on site. If so, tells the user why, and what became of
 * a change, and leads him back to the switch's page. Returns false if he has left that page. `isSaving`: a form was
 * being saved. It stays open if the phone has only left the Wi-Fi, as does a form with unsaved changes.
 */
export const tellIfUnreachable = async (
  device: Pick<SwitchTarget, 'network' | 'fromNimbo'> & Numbered,
  error: unknown,
  { isSaving = false } = {},
): Promise<boolean> => {
  const cause = error instanceof HalfMade ? error.origin : error;
  const isUnreached = cause instanceof Unanswered || cause instanceof NothingSent || cause instanceof OffWifi;
  if (device.fromNimbo || !isUnreached) return false;
  if (!isPageOpen(device)) return false;
  const unknownText = cause.message === I18n.t('common.notSeenYet') ? cause.message : '';
  await tellReason(device.network, error instanceof HalfMade ? error.message : unknownText, isSaving);
  return true;
};

/** Returns whether the switch's VLANs are managed; "onlyRead" for a user who may only read, undefined if unknown. */
export const _getVlanMode = async (device: SwitchTarget): Promise<VlanManagement | undefined> => {
  try {
    return await readVlanMode(device);
  } catch (error) {
    await tellIfUnreachable(device, error);
    return undefined;
  }
};
