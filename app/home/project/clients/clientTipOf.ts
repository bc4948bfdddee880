import type { Tone } from '#/components/theme';
import { dayPattern, formatDateTime } from '#/core/helpers/format';
import { I18n } from '#/core/text/I18n';
import type { AclStaInfo } from '#/model/clients/aclClients';
import { stateOf } from '../../guard/guarded';

/** Whether a time, in seconds since the epoch, is today by the phone's clock. */
export const isToday = (seconds: number): boolean =>
  new Date(seconds * 1000).toDateString() === new Date().toDateString();

/** Returns what a guarded client may do now, or since when another client has been online. */
export const clientTipOf = (client: AclStaInfo): { text: string; tone: Tone } => {
  if (client.isConfigAcl) return stateOf(client);
  const onlineSince = Number(client.onlineTime);
  if (!onlineSince) return { text: I18n.t('common.online'), tone: 'success' };
  const time = formatDateTime(onlineSince, isToday(onlineSince / 1000) ? 'hh:mm' : dayPattern('MM/dd'));
  return { text: I18n.t('home.since', { time }), tone: 'success' };
};
