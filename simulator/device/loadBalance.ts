import { Refusal } from '../routes';
import type { Device, Doc } from '../world';
import { type Call, command } from './webApi';

// An access controller balances clients between the access points of a group. Its web API and the cloud share the groups.

const MAX_GROUPS = 32;
const highest: Record<string, { startThr: number; abs: number }> = {
  sta_num: { startThr: 10, abs: 20 },
  flow: { startThr: 500, abs: 1000 },
};

export const balanceGroupsOf = (controller: Device): Doc[] => {
  controller.documents.ap_lb ??= { groupInfo: [] };
  return controller.documents.ap_lb.groupInfo;
};

const isWithin = (text: unknown, from: number, to: number) =>
  /^\d+$/.test(`${text}`) && Number(text) >= from && Number(text) <= to;

/** Adds a group, or replaces the one with the same name. */
export const putBalanceGroup = (controller: Device, group: Doc) => {
  const groups = balanceGroupsOf(controller);
  const { groupName, mode, startThr, abs, accessDenial, deviceList = [] } = group;
  const limits = highest[mode];
  if (!groupName || !limits) throw new Refusal(3, 'groupName or mode is missing');
  if (!isWithin(startThr, 1, limits.startThr) || !isWithin(abs, 1, limits.abs) || !isWithin(accessDenial, 2, 1000)) {
    throw new Refusal(3, 'a threshold is out of range');
  }
  const otherEntries = groups.filter((entry) => entry.groupName !== groupName);
  const taken = new Set(otherEntries.flatMap((entry) => (entry.deviceList as Doc[]).map(({ devSN }) => devSN)));
  const members: Doc[] = deviceList;
  if (members.length < 2 || members.length > 16) throw new Refusal(3, 'a group has 2 to 16 access points');
  const busy = members.find(({ devSN }) => taken.has(devSN));
  if (busy) throw new Refusal(3, `${busy.devSN} is in another group`);
  if (members.some(({ devMac }) => !/^[\dA-F]{2}(:[\dA-F]{2}){5}$/.test(devMac))) throw new Refusal(3, 'wrong devMac');
  const index = groups.findIndex((entry) => entry.groupName === groupName);
  if (index < 0 && groups.length >= MAX_GROUPS) throw new Refusal(3, 'too many groups');
  groups.splice(index < 0 ? groups.length : index, 1, structuredClone(group));
};

export const deleteBalanceGroups = (controller: Device, names: string[]) => {
  controller.documents.ap_lb = {
    groupInfo: balanceGroupsOf(controller).filter(({ groupName }) => !names.includes(groupName)),
  };
};

/** Adds a command that only access controllers know. */
const own = (method: string, handler: (call: Call, givenEntries: Doc[]) => unknown) =>
  command(method, 'ap_lb', (call) => {
    if (call.device.productType !== 'DUX') throw new Refusal(1, 'unknown module ap_lb');
    return handler(call, call.data.groupInfo ?? []);
  });

const done = { code: 0, result: 'success' };

own('devConfig.get', ({ device }) => ({ groupInfo: structuredClone(balanceGroupsOf(device)) }));
own('devConfig.del', ({ device }, givenEntries) => {
  const names = givenEntries.map(({ groupName }) => groupName);
  deleteBalanceGroups(device, names);
  return done;
});
for (const method of ['devConfig.add', 'devConfig.update']) {
  own(method, ({ device }, givenEntries) => {
    for (const group of givenEntries) {
      const isThere = balanceGroupsOf(device).some(({ groupName }) => groupName === group.groupName);
      if (isThere !== (method === 'devConfig.update')) {
        throw new Refusal(1, `${group.groupName} ${isThere ? 'exists already' : 'does not exist'}`);
      }
      putBalanceGroup(device, group);
    }
    return done;
  });
}
