import { expandVlanList } from '#/services/switch/vlanText';

// Nobody uses these today.

type ValueGroup<Row> = { title: string; data: Row[] };

/**
 * Groups the rows by the value of a field, in order of their first appearance. Lists with equal entries count as equal.
 */
export const sortDataByProperty = <Row extends object>(
  rows: Row[],
  field: keyof Row,
): { newDataObject: Record<string, Row[]>; newDataArray: ValueGroup<Row>[] } => {
  const groups = new Map<string, Row[]>();
  for (const row of rows) {
    const title = String(row[field] ?? '');
    groups.set(title, [...(groups.get(title) ?? []), row]);
  }
  return {
    newDataObject: Object.fromEntries(groups),
    newDataArray: [...groups].map(([title, data]) => ({ title, data })),
  };
};

/** What a switch holds of a setting, and what the user has made of it: empty while he has changed nothing. */
type SettingChange = { oldValue: string; newValue: string; key?: string; name?: string };

/** A screen's changes by setting. */
export type SetPortMap = Map<string, SettingChange>;

type VlanChange = {
  /** There is something to write. */
  isNeedConfig: boolean;
  /** A trunk that may not be written like this. */
  isIllegal: boolean;
  /** The access VLAN, or a trunk's native one. */
  vlanId: string;
  /** All that the port carries. */
  vlanIdList: number[];
};

const unchanged: SettingChange = { oldValue: '', newValue: '' };

/**
 * Returns the VLANs that a port of a switch gets, from the entries `vlanType`, `vlan` and `vlanList` of a screen's
 * changes. `isNeedConfig`: the user has changed something, so they have to be written. `isIllegal`: the port is to
 * become a trunk, which has several VLANs, but the user has entered none or only one.
 */
export const _getVLanConfig = (changes: SetPortMap): VlanChange => {
  const type = changes.get('vlanType') ?? unchanged;
  const vlan = changes.get('vlan') ?? unchanged;
  const list = changes.get('vlanList') ?? unchanged;
  const vlanChanged = vlan.newValue !== '' && vlan.newValue !== vlan.oldValue;
  const listChanged = list.newValue !== list.oldValue;
  const vlanId = String(vlanChanged ? vlan.newValue : vlan.oldValue);
  const permittedVlans = expandVlanList(listChanged ? list.newValue : list.oldValue);
  const isTrunk = (type.newValue || type.oldValue) === 'Trunk';

  const isNeedConfig = type.newValue !== '' || vlanChanged || (isTrunk && listChanged);
  if (!isTrunk && !isNeedConfig) return { isNeedConfig, isIllegal: false, vlanId: '', vlanIdList: [] };
  const carriedVlans = [...(isTrunk ? permittedVlans : []), Number(vlanId)];
  return {
    isNeedConfig,
    isIllegal: type.newValue === 'Trunk' && ((!listChanged && !vlanChanged) || vlan.newValue === list.newValue),
    vlanId,
    vlanIdList: [...new Set(carriedVlans)].filter((id) => id > 0),
  };
};
