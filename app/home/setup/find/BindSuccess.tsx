import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Screen } from '#/components/screen/Screen';
import { Verdict } from '#/components/screen/Verdict';
import { NetTopologyPlus } from '#/components/topology/NetTopologyPlus';
import { type ScreenProps, useBackButton } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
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
  useHeader({ title: t('createNet.bindSuccess'), onBack: leave });
  useBackButton(leave);
  const isRegistered = network.syncNimboStatus === 'SYNCOK';
  return (
    <Screen
      foot={
        <Button type="primary" onPress={leave}>
          {t('common.complete')}
        </Button>
      }
    >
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
    </Screen>
  );
}
