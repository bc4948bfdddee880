import type { Tone } from '#/components/theme';
import { judgeNewVersion } from '#/core/helpers/version';
import { I18n } from '#/core/text/I18n';
import type { AclStaInfo } from '#/model/clients/aclClients';
import { currentAccessOf } from '#/model/clients/aclRules';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { onlineRouterOf } from '../shared/onlineRouterOf';
import { appGroupOf } from './appGroups';

const GUARD_SINCE = 61;

/** Whether the router has the guard service. Older ones only store offline times. */
export const hasGuardService = ({ masterList }: NetworkRecord): boolean => {
  const mainRouter = masterList?.[0];
  return mainRouter?.productType === 'WIM' && judgeNewVersion(mainRouter.softwareVersion, GUARD_SINCE);
};

/** Returns why no client can be guarded now, or undefined if they can. */
export const guardObstacleOf = (network: NetworkRecord): string | undefined => {
  const { router, reason } = onlineRouterOf(network);
  if (!router) return reason;
  return router.devMode && router.devMode !== 'ROUTER' ? I18n.t('guardKid.notRouting') : undefined;
};

/**
 * Returns the serial number of the router that guards the client. The client's `sn` may be a mesh node's, the guard's a
 * replaced router's.
 */
export const guardSnOf = (network: NetworkRecord, { guardInfo, sn }: AclStaInfo): string =>
  onlineRouterOf(network).router?.serialNumber || guardInfo?.sn || sn || '';

/** Whether all limits are lifted for now. */
export const isAllAllow = ({ guardInfo }: AclStaInfo): boolean => currentAccessOf(guardInfo) === 'free';

/** What the client can do now, in a few words. */
export const stateOf = (client: AclStaInfo): { tone: Tone; text: string } => {
  const t = I18n.t;
  const access = currentAccessOf(client.guardInfo);
  if (access === 'free') return { tone: 'success', text: t('guardKid.unlimited') };
  if (client.onlineStatus === 'OFF') return { tone: 'neutral', text: t('guardKid.away') };
  if (access !== 'usual') return { tone: 'danger', text: t('guardKid.offNow') };
  const group = appGroupOf(client.nowAppGroup);
  return { tone: 'success', text: t(group?.use ?? 'guardKid.onNow') };
};
