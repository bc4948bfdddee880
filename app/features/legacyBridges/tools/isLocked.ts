import { I18n, LANGUAGES } from '#/core/text/I18n';
import type { BridgeDevice } from '../projects/BridgeProject';

/** Its record says so in the language that was in use when the bridge was read. */
export const isLocked = ({ lock }: Pick<BridgeDevice, 'lock'>): boolean =>
  LANGUAGES.some((language) => lock === I18n.t('netBridgeMng.locked', {}, language));
