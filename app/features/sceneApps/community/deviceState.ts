import type { Tone } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import type { CommunityDevice } from '#/services/cloud/smartCommunity';

const states = {
  ON: { tone: 'success', text: 'common.online' },
  OFF: { tone: 'danger', text: 'common.offline' },
  NEVER_ONLINE: { tone: 'neutral', text: 'common.neverOnline' },
} as const satisfies Record<string, { tone: Tone; text: string }>;

/** A device is online, was never online, or is offline, whatever the cloud calls that. */
export const deviceState = ({ onlineStatus }: Pick<CommunityDevice, 'onlineStatus'>) => {
  const { tone, text } = onlineStatus === 'ON' || onlineStatus === 'NEVER_ONLINE' ? states[onlineStatus] : states.OFF;
  return { tone, name: I18n.t(text) };
};

/** All states, in the order in which they are told. */
export const deviceStates = () => ['ON', 'OFF', 'NEVER_ONLINE'].map((onlineStatus) => deviceState({ onlineStatus }));
