import { NetCommonConfig } from '../toolbox/NetCommonConfig';
import { DefaultWifiCheck } from './DefaultWifiCheck';
import { DevVerifyModal } from './DevVerifyModal';
import { NetChannelInterference } from './NetChannelInterference';
import { NetInfoWarn } from './NetInfoWarn';
import { NetScoreBoard } from './NetScoreBoard';
import { NetTopologyInfo } from './NetTopologyInfo';
import { NoticeBlackboard } from './NoticeBlackboard';
import { RouterFLow } from './RouterFLow';
import { UserExperience } from './UserExperience';
import { WebTunnel } from './WebTunnel';

// Not used today.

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
