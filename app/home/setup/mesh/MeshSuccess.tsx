import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { Verdict } from '#/components/screen/Verdict';
import { replace, type ScreenProps, useBackButton } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { openHome } from '../openHome';

/** Another router belongs to the home. */
export default function MeshSuccess({ route }: ScreenProps<'MeshSuccess'>) {
  const t = I18n.t;
  const { network, device } = route.params;
  const leave = () => {
    trackEvent(eventRecords.evClickMeshCompete);
    openHome(network);
  };
  useHeader({ title: t('mesh.meshDone'), onBack: leave });
  useBackButton(leave);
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
        title={t('mesh.meshDoneTitle', { name: device.hostName || device.deviceType })}
        text={t('mesh.meshDoneTips')}
      />
      <Rows>
        <Row
          icon="router-network"
          title={t('createNet.addAnother')}
          onPress={() => replace('FindMeshDevice', { network })}
        />
      </Rows>
    </Screen>
  );
}
