import type { SwitchScreenParams } from '#/components/switch/switchPage';
import type { EventRecord } from '#/core/telemetry/eventRecords';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { getOwner } from '#/model/store/ownership';
import type { CloudResult } from '#/services/cloud/cloudCall';
import { callInTenant } from '#/services/cloud/tenants';
import type { DevicePage } from '../common/devicePage';

/** The switch of a page. `item` holds its present address and login, and is shared with the page's tools. */
export type SwitchInUse = Pick<
  SwitchScreenParams,
  'network' | 'item' | 'fromNimbo' | 'isLoq' | 'isFep' | 'productType'
>;

/** The switches to which users are logged in. Their tools renew the logins on these records. */
const logins = new Map<string, SwitchInUse['item']>();

/** Another user of the phone doesn't get the login. */
const loginKey = ({ network, item }: Pick<SwitchInUse, 'network' | 'item'>) =>
  `${getOwner()} ${network.lnid} ${item.serialNumber}`;

/** Keeps the login, so that the page doesn't ask for the switch's password when it is opened again. */
export const keepLogin = (device: Pick<SwitchInUse, 'network' | 'item'>) =>
  void logins.set(loginKey(device), device.item);

/**
 * Returns the switch of a page, with its login if the user has signed in to it before. `isNewSwitch`: a managed switch
 * that the cloud can read and set. `fromNimbo`: through the cloud, which needs no login. "LOQ" are smart switches,
 * "FEP" managed ones.
 */
export const switchInUse = (
  { network, item, fromNimbo }: Pick<DevicePage, 'network' | 'item' | 'fromNimbo'>,
  isNewSwitch = false,
): SwitchInUse => {
  const { productType } = item;
  return {
    network,
    item: {
      ...item,
      ip: item.ip ?? item.localIp,
      ...(!fromNimbo && { kestroUserToken: logins.get(loginKey({ network, item }))?.kestroUserToken }),
    },
    fromNimbo,
    isLoq: productType === 'LOQ',
    isFep: productType === 'FEP' || isNewSwitch,
    productType,
  };
};

/** Sends one request about the switch to the cloud. Never throws. */
export const ofCloud = <R>({ network }: SwitchInUse, call: () => Promise<CloudResult<R>>) =>
  callInTenant(network, call);

/** `event`: for actions that have their own event. */
export const trackSwitch = (device: SwitchInUse, motion: string, event?: EventRecord<{ motion: string }>) => {
  const { isLoq } = device;
  const settingEvent = isLoq ? eventRecords.evSetLoq : eventRecords.evSetFep;
  trackEvent(event ?? settingEvent, { motion: isLoq || event ? motion : `${motion}-FEP` }, { ...device });
};
