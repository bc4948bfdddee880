import { LateNotice } from '#/components/screen/LateNotice';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import { readLastFailures } from './readJob';
import { upgradeKey } from './useInstallation';

/**
 * Says on how many devices the network's last upgrade has failed, and leads to its record. Shows nothing if it
 * succeeded, or ended more than a day ago.
 */
export function LastFailure(target: NetworkTarget) {
  const { network } = target;
  const { data: devices = [] } = useRead(upgradeKey(network, 'lastFailures'), () => readLastFailures(network));
  const count = devices.length;
  if (!count) return null;
  return (
    <LateNotice
      text={I18n.t('deviceUpdate.lastFailed', { count })}
      action={I18n.t('common.detail')}
      onAction={() => navigate('UpgradeLog', target)}
    />
  );
}
