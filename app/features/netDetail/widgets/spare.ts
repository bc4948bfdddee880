import { useEffect } from 'react';
import { createMasterDeviceWebTunnel } from '#/services/cloud/webTunnels';
import { NetCommonConfig } from '../toolbox/NetCommonConfig';
import { DefaultWifiCheck } from './DefaultWifiCheck';
import type { DetailWidgetProps } from './DetailWidgetProps';
import { DevVerifyModal } from './DevVerifyModal';
import { NetChannelInterference } from './NetChannelInterference';
import { NetInfoWarn } from './NetInfoWarn';
import { NetScoreBoard } from './NetScoreBoard';
import { NetTopologyInfo } from './NetTopologyInfo';
import { NoticeBlackboard } from './NoticeBlackboard';
import { RouterFLow } from './RouterFLow';
import { UserExperience } from './UserExperience';

// Nobody uses these today.

/** Draws nothing: opens the ways to the main devices before a tool needs them. */
export function WebTunnel({ network, fromNimbo = true }: Pick<DetailWidgetProps, 'network'> & { fromNimbo?: boolean }) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each visit, whatever becomes of the record
  useEffect(() => {
    if (fromNimbo) createMasterDeviceWebTunnel(network).catch(() => {});
  }, []);
  return null;
}

/** The pieces from which the pages of a network are put together. */
export const NetDetailWidgets = {
  DefaultWifiCheck,
  DevVerifyModal,
  NetChannelInterference,
  NetCommonConfig,
  NetInfoWarn,
  NetScoreBoard,
  NetTopologyInfo,
  NoticeBlackboard,
  RouterFLow,
  UserExperience,
  WebTunnel,
};
