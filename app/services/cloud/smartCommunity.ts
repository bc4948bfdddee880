import { I18n } from '#/core/text/I18n';
import { type CloudNetwork, type CloudResult, cloudCall, type Row, route } from './cloudCall';

/** A door, camera or gate of a smart community; more fields than these. */
export type CommunityDevice = { id?: string | number; deviceIp?: string; [field: string]: unknown };

/** `nimboType`: what the cloud calls the kind. */
export const COMMUNITY_TAB = [
  { detailType: 'building', detailTypeName: 'SmartCommunity.tab1', nimboType: 'entranceGuard' },
  { detailType: 'monitor', detailTypeName: 'SmartCommunity.tab2', nimboType: 'camera' },
  { detailType: 'gate', detailTypeName: 'SmartCommunity.tab3', nimboType: 'barrierGate' },
] as const;

const getDevices = cloudCall(
  ({ nimboGroupId }: CloudNetwork, kind: string): Row<{ data: CommunityDevice[] }> => ({
    method: 'GET',
    route: route`/service/api/smartcommunity/community/${kind.toLowerCase()}/info?group_id=${nimboGroupId}&access_token=`,
    data: {},
  }),
);

type Wanted = { deviceType?: string; deviceIp?: string };

/** Finds a device of the network's smart community by its address. Within the network's tenant. */
export const getSmartCommunityItemInfo = async (
  network: CloudNetwork,
  { deviceType = '', deviceIp = '' }: Wanted,
): Promise<CloudResult<{ itemInfo: CommunityDevice }>> => {
  const isKind = COMMUNITY_TAB.some(({ nimboType }) => nimboType === deviceType);
  const { data = [], ...read } = isKind ? await getDevices(network, deviceType) : { success: true, msg: '' };
  if (!read.success) return read;
  const itemInfo = data.find((device) => device.deviceIp === deviceIp);
  if (itemInfo?.id) return { success: true, code: 0, msg: '', itemInfo };
  return { success: false, code: -1, msg: I18n.t('SmartCommunity.unknownDev', { deviceIp }), itemInfo };
};
