import { Card } from '#/components/screen/Card';
import { ResultHeader } from '#/components/screen/ResultHeader';
import { NetTopologyPlus } from '#/components/topology/NetTopologyPlus';
import type { ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { isLookOnly } from '../../shared/LookOnly';
import { InternetSettingsRow } from '../InternetSettingsRow';
import { LastPage } from '../LastPage';
import { NotRegistered } from '../NotRegistered';
import { openHome } from '../openHome';
import { useCutOff } from '../useCutOff';

/**
 * Shown after the user has added a router that was set up already: says that its home is one of his now, or will be
 * once the cloud knows it. Also shows the home's devices, and whether it has Internet.
 */
export default function BindSuccess({ route }: ScreenProps<'BindSuccess'>) {
  const t = I18n.t;
  const { network, topoData, isOffline: wasOffline } = route.params;
  const internetQuery = useCutOff(network.lnid, wasOffline ? network : undefined);
  const isOffline = wasOffline && internetQuery.data?.isCut !== false;
  const leave = () => {
    trackEvent(eventRecords.evClickNwBindSuBtn, undefined, { network });
    openHome(network);
  };
  const isRegistered = network.syncNimboStatus === 'SYNCOK';
  const isLocked = isLookOnly(network);
  const tips = isLocked ? 'projectV2.onlyReadSharedProject' : isRegistered ? 'createNet.bindSuccessTips' : undefined;
  const title = isOffline ? 'homeOffline' : isRegistered ? 'bindSuccessTitle' : 'addedLater';
  return (
    <LastPage
      title={t(isRegistered ? 'createNet.bindSuccess' : 'createNet.bindTitile')}
      lnid={network.lnid}
      onLeave={leave}
    >
      <ResultHeader
        tone={isOffline || !isRegistered ? 'warning' : 'success'}
        title={t(`createNet.${title}`, { name: network.networkName })}
        text={isOffline ? t('createNet.homeOfflineTips') : tips && t(tips)}
      />
      {isOffline && !isLocked ? <InternetSettingsRow home={network} /> : null}
      {isRegistered || isOffline ? null : <NotRegistered reason={network.syncErrorMsg} />}
      {topoData.length ? (
        <Card>
          <NetTopologyPlus topoData={topoData} isSpecial />
        </Card>
      ) : null}
    </LastPage>
  );
}
