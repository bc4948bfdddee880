import { getUpgradeCommonTypeName, getUpgradeSort } from './cloudUpgradeApi';

type Device = { productClass: string; commonType?: string };

/** The devices of one model. */
export type UpgradeProductGroup<D extends Device> = {
  productClass: string;
  commonType: string;
  sortName: number;
  deviceList: D[];
};

/** Groups devices by model: gateways and routers first, then switches, then controllers, then all others. */
export const groupDevices = <D extends Device>(devices: readonly D[]): UpgradeProductGroup<D>[] => {
  const groups = new Map<string, UpgradeProductGroup<D>>();
  for (const device of devices) {
    const { productClass, commonType = '' } = device;
    const emptyGroup = { productClass, commonType, sortName: getUpgradeSort(commonType), deviceList: [] };
    const group = groups.get(productClass) ?? emptyGroup;
    group.deviceList.push(device);
    groups.set(productClass, group);
  }
  return [...groups.values()].sort((a, b) => a.sortName - b.sortName);
};

export const groupTitle = ({
  commonType,
  productClass,
}: Pick<UpgradeProductGroup<Device>, 'commonType' | 'productClass'>) =>
  `${getUpgradeCommonTypeName(commonType)} | ${productClass}`;

/** The groups as `CardList` takes them. */
export const groupCards = <D extends Device>(devices: readonly D[]) =>
  groupDevices(devices).map((group) => ({
    key: group.productClass,
    title: groupTitle(group),
    rows: group.deviceList,
  }));
