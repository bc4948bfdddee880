import { Notice } from '#/components/screen/Notice';
import { I18n } from '#/core/text/I18n';
import type { DevicePage } from '../../common/devicePage';
import { useDevice } from '../../common/useDevice';

/** Says so when the device is offline: all that stands on its pages is from before. */
export function LastKnown({ page }: { page: DevicePage }) {
  const { data = page.item } = useDevice(page);
  return data.onlineStatus === 'OFF' ? <Notice text={I18n.t('devDetailIntl.lastKnown')} /> : null;
}
