import { isStoredText } from '#/core/text/storedTexts';
import type { BridgeDevice } from '../projects/BridgeProject';

/** Its record says so in the language that was in use when the bridge was read. */
export const isLocked = ({ lock }: Pick<BridgeDevice, 'lock'>): boolean => isStoredText('netBridgeMng.locked', lock);
