import { isStoredText } from '#/core/text/storedTexts';
import type { BridgeDevice } from '../projects/BridgeProject';

/** The record holds the text in the language that was in use when the bridge was read. */
export const isLocked = ({ lock }: Pick<BridgeDevice, 'lock'>): boolean => isStoredText('netBridgeMng.locked', lock);
