import type { Tone } from '#/components/theme';
import { judgeNewVersion } from '#/core/helpers/version';
import { I18n } from '#/core/text/I18n';
import type { AclStaInfo } from '#/model/clients/aclClients';
import { isNowAcl } from '#/model/clients/aclRules';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { onlineRouter } from '../shared/onlineRouter';
import { appGroupOf } from './appGroups';

const GUARD_SINCE = 61;

/** Whether the home's router guards by itself. Older ones only keep times at which a client is off the Internet. */
export const hasGuardService = ({ masterList }: NetworkRecord): boolean => {
  const main = masterList?.[0];
  return main?.productType === 'WIM' && judgeNewVersion(main.softwareVersion, GUARD_SINCE);
};

/** Why no client of the home can be guarded now, if so. */
export const guardObstacle = (network: NetworkRecord): string | undefined => {
  const { router, reason } = onlineRouter(network);
  if (!router) return reason;
  return router.devMode && router.devMode !== 'ROUTER' ? I18n.t('guardKid.notRouting') : undefined;
};

/**
 * The serial number of the router that guards the client, which may itself hang on another device. The guard may still name
 * a router that this one has replaced.
 */
export const guardSn = (network: NetworkRecord, { guardInfo, sn }: AclStaInfo): string =>
  onlineRouter(network).router?.serialNumber || guardInfo?.sn || sn || '';

/** What was said for the rest of today, where the router keeps times alone. */
const isForToday = ({ guardInfo }: AclStaInfo, target: 'ACCEPT' | 'REJECT'): boolean =>
  !!guardInfo?.ruleList?.some((rule) => rule.type === 'single' && rule.target === target && isNowAcl(rule));

/** No limit holds for now. */
export const isAllAllow = (client: AclStaInfo): boolean => !!client.guardInfo?.pause || isForToday(client, 'ACCEPT');

/** Somebody has taken the client off the Internet by hand. */
export const isDisconnected = (client: AclStaInfo): boolean =>
  !isAllAllow(client) && (!!client.guardInfo?.disconnect || isForToday(client, 'REJECT'));

/** What the client can do now, in a few words. */
export const stateOf = (client: AclStaInfo): { tone: Tone; text: string } => {
  const t = I18n.t;
  if (isAllAllow(client)) return { tone: 'success', text: t('guardKid.unlimited') };
  if (client.onlineStatus === 'OFF') return { tone: 'neutral', text: t('guardKid.away') };
  if (client.isNoAccessNet || isDisconnected(client)) return { tone: 'danger', text: t('guardKid.offNow') };
  const group = appGroupOf(client.nowAppGroup);
  return { tone: 'success', text: t(group?.use ?? 'guardKid.onNow') };
};
