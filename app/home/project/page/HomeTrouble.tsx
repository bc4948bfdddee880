import { Notice } from '#/components/screen/Notice';
import { I18n } from '#/core/text/I18n';
import { navigationToDevDetail } from '#/features/devDetail';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

type Props = { home: NetworkRecord; onRetry: () => void };

/** The one thing to do where something is wrong with the home's routers. */
export function HomeTrouble({ home, onRetry }: Props) {
  const { deviceList = [], masterList = [] } = home;
  const isOnline = deviceList.some(({ onlineStatus }) => onlineStatus === 'ON');
  const [main] = masterList;
  if (deviceList.length ? !isOnline : main && main.onlineStatus !== 'ON') {
    return (
      <Notice tone="danger" text={I18n.t('home.offlineHelp')} action={I18n.t('home.lookAgain')} onAction={onRetry} />
    );
  }
  const [away, ...others] = deviceList.filter(({ onlineStatus }) => onlineStatus !== 'ON');
  if (!away) return null;
  const name = away.aliasName || away.productClass;
  return (
    <Notice
      text={others.length ? I18n.t('home.someAway', { count: others.length + 1 }) : I18n.t('home.oneAway', { name })}
      action={I18n.t('home.seeRouter')}
      onAction={() => void navigationToDevDetail(home, away, true)}
    />
  );
}
