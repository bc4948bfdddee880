import type { SwitchScreenParams } from '#/components/switch/switchPage';
import type { EventRecord } from '#/core/telemetry/eventRecords';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { getOwner } from '#/model/store/ownership';
import type { CloudResult } from '#/services/cloud/cloudCall';
import { callInTenant } from '#/services/cloud/tenants';
import type { DevicePage } from '../common/devicePage';

/** The switch of a page. Its record holds its address and login as they are now; the page's tools get the same record. */
export type SwitchInUse = Pick<
  SwitchScreenParams,
  'network' | 'item' | 'fromNimbo' | 'isLoq' | 'isFep' | 'productType'
>;

/** The records of switches that were logged in to, and who did. Their tools renew the logins on them. */
let loggedIn = { owner: getOwner(), items: new Map<string, SwitchInUse['item']>() };
const loginKey = ({ network, item }: Pick<SwitchInUse, 'network' | 'item'>) => `${network.lnid} ${item.serialNumber}`;

/** Whoever has the phone next doesn't get the sessions of the one before. */
const ownLogins = () => {
  const owner = getOwner();
  if (owner !== loggedIn.owner) loggedIn = { owner, items: new Map() };
  return loggedIn.items;
};

/** Who opens the page again is not asked again for the switch's own password. */
export const keepLogin = (device: Pick<SwitchInUse, 'network' | 'item'>) =>
  void ownLogins().set(loginKey(device), device.item);

export const switchInUse = (
  { network, item, fromNimbo }: Pick<DevicePage, 'network' | 'item' | 'fromNimbo'>,
  isNewSwitch = false,
): SwitchInUse => {
  const { productType } = item;
  return {
    network,
    item: {
      ...item,
      ip: (item.ip as string | undefined) ?? item.localIp,
      ...(!fromNimbo && { kestroUserToken: ownLogins().get(loginKey({ network, item }))?.kestroUserToken }),
    },
    fromNimbo,
    isLoq: productType === 'LOQ',
    isFep: productType === 'FEP' || isNewSwitch,
    productType,
  };
};

/** One request to the cloud about the switch. Never fails. */
export const ofCloud = <R>({ network }: SwitchInUse, call: () => Promise<CloudResult<R>>) =>
  callInTenant(network, call);

/** `event` for what has one of its own. */
export const trackSwitch = (device: SwitchInUse, motion: string, event?: EventRecord<{ motion: string }>) => {
  const { isLoq } = device;
  const own = isLoq ? eventRecords.evSetLoq : eventRecords.evSetFep;
  trackEvent(event ?? own, { motion: isLoq || event ? motion : `${motion}-FEP` }, { ...device });
};
