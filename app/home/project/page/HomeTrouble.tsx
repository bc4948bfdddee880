import { Notice } from '#/components/screen/Notice';
import { I18n } from '#/core/text/I18n';
import { navigationToDevDetail } from '#/features/devDetail';
import { deviceUpgradeProcess, useInstallation } from '#/features/upgrade';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

type Props = { home: NetworkRecord; onRetry: () => void };

/** The one thing to do where something is wrong with the home's routers. */
export function HomeTrouble({ home, onRetry }: Props) {
  const { deviceList = [], masterList = [] } = home;
  const known = deviceList.length ? deviceList : masterList.slice(0, 1);
  const missing = known.filter((one) => !isOnlineNow(one));
  const installation = useInstallation(
    home,
    missing.map(({ serialNumber }) => serialNumber),
  );
  const [away, ...others] = missing;
  if (!away || installation.isPending) return null;
  if (installation.data?.isRunning) {
    return (
      <Notice
        tone="primary"
        icon="progress-clock"
        text={I18n.t('deviceUpdate.upgrading')}
        action={I18n.t('home.seeRouter')}
        onAction={() => void deviceUpgradeProcess(undefined, home, true)}
      />
    );
  }
  if (missing.length === known.length) {
    return (
      <Notice tone="danger" text={I18n.t('home.offlineHelp')} action={I18n.t('home.lookAgain')} onAction={onRetry} />
    );
  }
  const name = away.aliasName || away.productClass;
  return (
    <Notice
      text={others.length ? I18n.t('home.someAway', { count: others.length + 1 }) : I18n.t('home.oneAway', { name })}
      action={I18n.t('home.seeRouter')}
      onAction={() => void navigationToDevDetail(home, away, true)}
    />
  );
}
