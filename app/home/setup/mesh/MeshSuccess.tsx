import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Verdict } from '#/components/screen/Verdict';
import { replace, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { LastPage } from '../LastPage';
import { openHome } from '../openHome';

/** Another router belongs to the home. */
export default function MeshSuccess({ route }: ScreenProps<'MeshSuccess'>) {
  const t = I18n.t;
  const { network, device } = route.params;
  const leave = () => {
    trackEvent(eventRecords.evClickMeshCompete);
    openHome(network);
  };
  return (
    <LastPage title={t('mesh.meshDone')} onLeave={leave}>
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
    </LastPage>
  );
}
