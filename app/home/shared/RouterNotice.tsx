import { LateNotice } from '#/components/screen/LateNotice';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { routerTroubleOf, whyAway } from './routerTrouble';

const awayIcons = { restarting: 'restart', updating: 'progress-clock' };

/** Says why the home's router can't be changed now, if it can't. The first tab says more, such as what to do about it. */
export function RouterNotice({ network }: { network: NetworkRecord }) {
  const trouble = routerTroubleOf(network);
  if (!trouble) return null;
  const { totalCount } = network;
  const awayReason = totalCount ? whyAway(network) : undefined;
  if (awayReason) return <LateNotice tone="primary" icon={awayIcons[awayReason]} text={trouble} />;
  const action = I18n.t(totalCount ? 'devDetail.why' : 'baseScene.addRouter');
  return <LateNotice text={trouble} action={action} onAction={() => navigate('Project')} />;
}
