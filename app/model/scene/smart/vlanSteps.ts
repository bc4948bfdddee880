import type { Step } from '#/core/changes/runSteps';
import { atCloud } from '#/model/cloud/atCloud';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { VlanPool } from '#/services/cloud/smartScene';
import { configSmartSceneVlanInfo, deleteSmartSceneVlanInfo } from '#/services/cloud/smartSceneNetworks';
import { isDefaultVlan } from '../config/cloudVlans';
import { readVlanPools } from './asking';
import { recordOf } from './vlanRecords';

// The steps that write the record of a VLAN: its name, its addresses and the device that gives them out.

const bothSides = <Name extends string>(names: Name[]) =>
  (['gw', 'sw'] as const).flatMap((side) => names.map((name) => `${side}${name}` as const));
const ADDRESS_FIELDS = bothSides(['SviIpAddr', 'SviMask', 'DhcpIpStart', 'DhcpIpEnd']);
const POOL_FIELDS: (keyof VlanPool)[] = ['dhcpPoolEnable', ...ADDRESS_FIELDS, ...bothSides(['Dns', 'DhcpPoolSn'])];

/** Returns the fields that are only written together: the addresses and what gives them out. */
const poolOf = (record: VlanPool) => Object.fromEntries(POOL_FIELDS.map((field) => [field, record[field]]));

/** Whether a record has all addresses of `wantedRecord`. */
const hasAddressesOf = (record: VlanPool, wantedRecord: VlanPool) =>
  ADDRESS_FIELDS.every((field) => !wantedRecord[field] || record[field] === wantedRecord[field]);

/** Whether a record was written with other addresses than `oldRecord`. */
const hasOtherPool = (record: VlanPool, oldRecord: VlanPool) =>
  POOL_FIELDS.some((field) => record[field] !== undefined && record[field] !== oldRecord[field]);

/**
 * Returns the step that saves a VLAN's name and addresses. What doesn't differ from `oldRecord` stays as it is at that
 * moment, since another user may have changed it. Without `oldRecord`, everything is written. `program`: the programme
 * on the project's page for which this is done.
 */
const writeVlanStep = (network: NetworkRecord, record: VlanPool, program: string, oldRecord?: VlanPool): Step => {
  const read = async () => recordOf(await readVlanPools(network, true), record.vlanId);
  const isRenamed = record.desc !== oldRecord?.desc;
  const hasNewPool = !oldRecord || hasOtherPool(record, oldRecord);
  return {
    run: async () => {
      const currentRecord = oldRecord && (await read());
      const newRecord: VlanPool = {
        ...record,
        ...(currentRecord && !isRenamed && ({ desc: currentRecord.desc } satisfies Partial<VlanPool>)),
        ...(currentRecord && !hasNewPool && poolOf(currentRecord)),
      };
      await atCloud(network, (groupId) => configSmartSceneVlanInfo(groupId, newRecord, program));
    },
    isDone: async () => {
      const currentRecord = await read();
      if (!currentRecord || (isRenamed && currentRecord.desc !== record.desc)) return false;
      return !hasNewPool || hasAddressesOf(currentRecord, record);
    },
  };
};

const deleteVlanStep = (network: NetworkRecord, record: VlanPool, program: string): Step => ({
  run: () => atCloud(network, (groupId) => deleteSmartSceneVlanInfo(groupId, record, program)),
  isDone: async () => !recordOf(await readVlanPools(network, true), record.vlanId),
  undo: writeVlanStep(network, record, program),
});

/** Returns the step that deletes a VLAN, or an empty list if there is no such VLAN or it is the default one. */
export const deleteVlanSteps = (network: NetworkRecord, record: VlanPool | undefined, program: string): Step[] =>
  record && !isDefaultVlan(Number(record.vlanId)) ? [deleteVlanStep(network, record, program)] : [];

export const addVlanStep = (network: NetworkRecord, record: VlanPool, program: string): Step => ({
  ...writeVlanStep(network, record, program),
  undo: deleteVlanStep(network, record, program),
});

/** Returns the step that changes a VLAN's name and addresses. What doesn't differ stays as it is at that moment. */
export const changeVlanStep = (
  network: NetworkRecord,
  newRecord: VlanPool,
  oldRecord: VlanPool,
  program: string,
): Step => ({
  ...writeVlanStep(network, newRecord, program, oldRecord),
  undo: writeVlanStep(network, oldRecord, program, newRecord),
});
