import { nbGetSysinfo } from '#/services/device/bridges/bridgeCare';
import { nbDbGetDeviceNumberByProject } from '../projects/nbDb';
import { getNetBrideRole, heldFirmware } from '../projects/olderBridge';

/** Reads what decides on the next step for a bridge. */
export const examine = async (weburl: string, sid: string) => {
  const sysinfo = await nbGetSysinfo(weburl, sid, true);
  return { role: await getNetBrideRole(weburl, sid), hasFirmware: !!(await heldFirmware(sysinfo)) };
};

/** A link needs exactly one bridge at the recorder, the AP. */
export const isOddOne = (projectId: string, groupId: string, role: string): boolean => {
  const count = (end: 'AP' | 'CPE') => nbDbGetDeviceNumberByProject(projectId, groupId, end);
  return role === 'AP' ? count('AP') > 0 : !count('AP') && count('CPE') > 0;
};
