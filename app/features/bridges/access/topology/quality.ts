import type { Tone } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import type { LinkQuality } from '#/services/device/bridges/bridgeRecords';

type Shown = { line: string; tone: Tone; level: 1 | 2 | 3; name: string };

/** How a link of this quality is shown. */
export const shownQuality = (quality?: LinkQuality): Shown => {
  if (quality === 'bad') return { line: Colors.danger5, tone: 'danger', level: 1, name: I18n.t('netBridgeMng.bad') };
  if (quality === 'good')
    return { line: Colors.warning5, tone: 'warning', level: 2, name: I18n.t('netBridgeMng.fine') };
  return { line: Colors.success5, tone: 'success', level: 3, name: I18n.t('comonComponents.goodPerformance') };
};
