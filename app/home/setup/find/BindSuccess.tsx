import { Card } from '#/components/screen/Card';
import { Verdict } from '#/components/screen/Verdict';
import { NetTopologyPlus } from '#/components/topology/NetTopologyPlus';
import type { ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { LastPage } from '../LastPage';
import { NotRegistered } from '../NotRegistered';
import { openHome } from '../openHome';

/** A router that was set up already is one of the user's homes now. */
export default function BindSuccess({ route }: ScreenProps<'BindSuccess'>) {
  const t = I18n.t;
  const { network, topoData } = route.params;
  const leave = () => {
    trackEvent(eventRecords.evClickNwBindSuBtn, undefined, { network });
    openHome(network);
  };
  const isRegistered = network.syncNimboStatus === 'SYNCOK';
  return (
    <LastPage title={t('createNet.bindSuccess')} lnid={network.lnid} onLeave={leave}>
      <Verdict
        tone="success"
        title={t('createNet.bindSuccessTitle', { name: network.networkName })}
        text={isRegistered ? t('createNet.bindSuccessTips') : undefined}
      />
      {isRegistered ? null : <NotRegistered reason={network.syncErrorMsg} />}
      {topoData.length ? (
        <Card>
          <NetTopologyPlus topoData={topoData} isSpecial />
        </Card>
      ) : null}
    </LastPage>
  );
}
