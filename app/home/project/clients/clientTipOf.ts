import type { Tone } from '#/components/theme';
import { sinceText } from '#/core/helpers/format';
import { I18n } from '#/core/text/I18n';
import type { AclStaInfo } from '#/model/clients/aclClients';
import { stateOf } from '../../guard/guarded';

/** Returns what a guarded client may do now, or since when another client has been online. */
export const clientTipOf = (client: AclStaInfo): { text: string; tone: Tone } => {
  if (client.isConfigAcl) return stateOf(client);
  const onlineSince = Number(client.onlineTime);
  if (!onlineSince) return { text: I18n.t('common.online'), tone: 'success' };
  return { text: I18n.t('home.since', { time: sinceText(onlineSince) }), tone: 'success' };
};
