import { getPykDeviceStatus } from '#/services/cloud/deviceCare';

const HELD_BY_ANOTHER = 4018;

/** Returns the other account that a router belongs to, or undefined if the cloud names none. */
export const holderOf = async (serialNumber: string): Promise<string | undefined> => {
  const { code, accountInfo } = await getPykDeviceStatus(serialNumber);
  return code === HELD_BY_ANOTHER ? `${accountInfo ?? ''}` : undefined;
};
