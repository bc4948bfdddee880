import type { Tone } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import type { CommunityDevice } from '#/services/cloud/smartCommunity';

const states = {
  ON: { tone: 'success', text: 'common.online' },
  OFF: { tone: 'danger', text: 'common.offline' },
  NEVER_ONLINE: { tone: 'neutral', text: 'common.neverOnline' },
} as const satisfies Record<string, { tone: Tone; text: string }>;

/** Unknown states count as offline. */
export const deviceState = ({ onlineStatus }: Pick<CommunityDevice, 'onlineStatus'>) => {
  const { tone, text } = onlineStatus === 'ON' || onlineStatus === 'NEVER_ONLINE' ? states[onlineStatus] : states.OFF;
  return { tone, name: I18n.t(text) };
};

/** Returns all states, in the order of the counts. */
export const deviceStates = () => ['ON', 'OFF', 'NEVER_ONLINE'].map((onlineStatus) => deviceState({ onlineStatus }));
