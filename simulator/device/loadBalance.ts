/*
 * Keeps the balancing groups in the controller's document `ap_lb` and answers the commands that
 * read, add, update and delete them. The add and update commands check whether the name exists,
 * then putBalanceGroup checks the content and stores the group. Its checks all precede its single
 * write, so a refused group leaves the list unchanged.
 */
import { Refusal } from '../routes';
import type { Device, Doc } from '../world';
import { type Call, command } from './webApi';

// An access controller balances clients between the access points of a group. Its web API and the cloud share the
// groups.

const MAX_GROUPS = 32;
/**
 * The keys are also the permitted modes: a group with any other mode is refused.
 */
const highestThresholds: Record<string, { startThr: number; abs: number }> = {
  sta_num: { startThr: 10, abs: 20 },
  flow: { startThr: 500, abs: 1000 },
};

/**
 * Returns the stored array itself, and putBalanceGroup relies on that to change it in place. Copy
 * it before handing it out. A deletion puts a new array in its place, so don't hold on to an old
 * one.
 */
export const balanceGroupsOf = (controller: Device): Doc[] => {
  controller.documents.ap_lb ??= { groupInfo: [] };
  return controller.documents.ap_lb.groupInfo;
};

/**
 * Accepts numbers and digit-only text: 10 and `10` pass, while `1.5`, `-1` and an empty text fail.
 */
const isNumberBetween = (text: unknown, from: number, to: number) =>
  /^\d+$/.test(`${text}`) && Number(text) >= from && Number(text) <= to;

/**
 * Adds a group of access points that share their clients evenly, or replaces the one with the same name. Throws if a
 * limit or a member doesn't fit.
 */
export const putBalanceGroup = (controller: Device, group: Doc) => {
  const groups = balanceGroupsOf(controller);
  const { groupName, mode, startThr, abs, accessDenial, deviceList = [] } = group;
  const limits = highestThresholds[mode];
  if (!groupName || !limits) throw new Refusal(3, 'groupName or mode is missing');
  if (
    !isNumberBetween(startThr, 1, limits.startThr) ||
    !isNumberBetween(abs, 1, limits.abs) ||
    !isNumberBetween(accessDenial, 2, 1000)
  ) {
    throw new Refusal(3, 'a threshold is out of range');
  }
  // The group's own former version is left out, so that an update may keep its members.
  const otherGroups = groups.filter((otherGroup) => otherGroup.groupName !== groupName);
  const takenSerialNumbers = new Set(
    otherGroups.flatMap((otherGroup) => (otherGroup.deviceList as Doc[]).map(({ devSN }) => devSN)),
  );
  const members: Doc[] = deviceList;
  if (members.length < 2 || members.length > 16) throw new Refusal(3, 'a group has 2 to 16 access points');
  const takenMember = members.find(({ devSN }) => takenSerialNumbers.has(devSN));
  if (takenMember) throw new Refusal(3, `${takenMember.devSN} is in another group`);
  if (members.some(({ devMac }) => !/^[\dA-F]{2}(:[\dA-F]{2}){5}$/.test(devMac))) throw new Refusal(3, 'wrong devMac');
  // A known name is replaced at its old position, even when the list is full. Only a new name is
  // subject to the limit and goes to the end.
  const index = groups.findIndex((otherGroup) => otherGroup.groupName === groupName);
  if (index < 0 && groups.length >= MAX_GROUPS) throw new Refusal(3, 'too many groups');
  groups.splice(index < 0 ? groups.length : index, 1, structuredClone(group));
};

/**
 * Names that don't exist are ignored.
 */
export const deleteBalanceGroups = (controller: Device, names: string[]) => {
  controller.documents.ap_lb = {
    groupInfo: balanceGroupsOf(controller).filter(({ groupName }) => !names.includes(groupName)),
  };
};

/** Adds a command that only access controllers know. */
const balanceCommand = (method: string, handler: (call: Call, sentGroups: Doc[]) => unknown) =>
  command(method, 'ap_lb', (call) => {
    if (call.device.productType !== 'DUX') throw new Refusal(1, 'unknown module ap_lb');
    return handler(call, call.data.groupInfo ?? []);
  });

const success = { code: 0, result: 'success' };

balanceCommand('devConfig.get', ({ device }) => ({ groupInfo: structuredClone(balanceGroupsOf(device)) }));
balanceCommand('devConfig.del', ({ device }, sentGroups) => {
  const names = sentGroups.map(({ groupName }) => groupName);
  deleteBalanceGroups(device, names);
  return success;
});
for (const method of ['devConfig.add', 'devConfig.update']) {
  balanceCommand(method, ({ device }, sentGroups) => {
    // Groups are stored one by one. A refusal ends the loop, and those before it stay. Each is
    // checked against the earlier ones, so the same name twice in one add is refused the second
    // time.
    for (const group of sentGroups) {
      const isThere = balanceGroupsOf(device).some(({ groupName }) => groupName === group.groupName);
      // An update needs the name to exist, an add needs it to be free.
      if (isThere !== (method === 'devConfig.update')) {
        throw new Refusal(1, `${group.groupName} ${isThere ? 'exists already' : 'does not exist'}`);
      }
      putBalanceGroup(device, group);
    }
    return success;
  });
}
