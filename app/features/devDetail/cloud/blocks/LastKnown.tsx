import { LateNotice } from '#/components/screen/LateNotice';
import { I18n } from '#/core/text/I18n';
import type { DevicePage } from '../../common/devicePage';
import { useDevice } from '../../common/useDevice';

/** If the device is offline, says that its page shows old data. */
export function LastKnown({ page }: { page: DevicePage }) {
  const { data = page.item } = useDevice(page);
  return data.onlineStatus === 'OFF' ? <LateNotice text={I18n.t('devDetailIntl.lastKnown')} /> : null;
}
