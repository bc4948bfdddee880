import { judgeNewVersion } from '#/core/helpers/version';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { VirtualDevice } from '#/services/cloud/topology';

/** A device that a business may use. A switch's record may include its ports. */
export type Candidate = Pick<DeviceRecord, 'serialNumber'> & Partial<DeviceRecord>;

/** An unmanaged switch, which the cloud knows by its neighbours. */
export type UnmanagedSwitch = VirtualDevice & { productClass?: string; mac?: string; ip?: string };

/** Serial numbers of devices, and node ids of unmanaged switches. */
export type Choice = { devices: string[]; virtuals: string[] };

const GATEWAY_GENERATION = 20;
const SWITCH_GENERATION = 2;

/** Tells whether the device's firmware can apply a business from the cloud. */
export const isSupported = ({ productClass = '', productType = '', softwareVersion }: Candidate): boolean => {
  if (productClass.includes('TAZ') && productType === 'SWITCH') return true;
  const isGateway = ['VUX', 'ZOQ', 'GATEWAY'].includes(productType);
  return judgeNewVersion(softwareVersion, isGateway ? GATEWAY_GENERATION : SWITCH_GENERATION);
};

/** Returns the key of the text that says why an unmanaged switch can't be chosen, or undefined. */
export const obstacleOf = ({ parentProductType, childHasManager }: UnmanagedSwitch): string | undefined => {
  if (parentProductType === 'GATEWAY') return 'linkedKov';
  return childHasManager ? 'hasLinkedManage' : undefined;
};

export type Loss = { kind: 'withDevice' } | { kind: 'underDevice'; node: UnmanagedSwitch };

/**
 * Returns the user's new choice. An unmanaged switch can't stay without the device that it is connected to. `loss`: what the user
 * should know.
 */
export const choose = (before: Choice, next: Choice, nodes: UnmanagedSwitch[]): { choice: Choice; loss?: Loss } => {
  const dropped = before.devices.filter((sn) => !next.devices.includes(sn));
  const isOrphan = (id: string) => {
    const node = nodes.find(({ nodeSn }) => nodeSn === id);
    return !!node && dropped.includes(node.parentSn);
  };
  const virtuals = next.virtuals.filter((id) => !isOrphan(id));
  if (virtuals.length < next.virtuals.length) return { choice: { ...next, virtuals }, loss: { kind: 'withDevice' } };
  const gone = before.virtuals.find((id) => !virtuals.includes(id) && !isOrphan(id));
  const node = nodes.find(({ nodeSn }) => nodeSn === gone);
  const isBelow = !!node && next.devices.includes(node.parentSn);
  return { choice: next, loss: isBelow ? { kind: 'underDevice', node } : undefined };
};

type Ticked = {
  deviceSn?: string;
  deviceType?: string;
  swType?: string;
  onlineStatus?: string;
  isVirtualDev?: boolean;
};

/** Returns the choice on the cloud's map, without what can't be chosen. An offline device can stay, but not be added. */
export const choiceOnMap = (list: unknown, types: string[], before: Choice): Choice => {
  const ticked: Ticked[] = Array.isArray(list) ? list.filter((value) => typeof value?.deviceSn === 'string') : [];
  const serials = (rows: Ticked[]) => rows.map(({ deviceSn }) => deviceSn as string);
  return {
    devices: serials(
      ticked.filter(
        ({ deviceSn = '', isVirtualDev, onlineStatus, deviceType = '' }) =>
          !isVirtualDev && types.includes(deviceType) && (onlineStatus === 'ON' || before.devices.includes(deviceSn)),
      ),
    ),
    virtuals: serials(ticked.filter(({ isVirtualDev, swType = '' }) => isVirtualDev && types.includes(swType))),
  };
};
