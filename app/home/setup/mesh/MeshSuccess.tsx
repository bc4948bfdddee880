import { useState } from 'react';
import { askName } from '#/components/overlay/askName';
import { ResultHeader } from '#/components/screen/ResultHeader';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { useWrite } from '#/core/changes/useWrite';
import { navigate, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { atMainDevice } from '#/model/onSite/mainDeviceSession';
import { checkEditDeviceName } from '#/model/validators';
import { kestroSetDevName } from '#/services/device/deviceName';
import { LastPage } from '../LastPage';
import { openHome } from '../openHome';

/** Tells the user that a new router has joined the home. He can name it, or add another. */
export default function MeshSuccess({ route }: ScreenProps<'MeshSuccess'>) {
  const t = I18n.t;
  const { network, device } = route.params;
  const [name, setName] = useState(device.hostName || device.deviceType || '');
  const saveName = useWrite(async (newName: string) => {
    await atMainDevice(network, (_, sid) => kestroSetDevName(sid, { sn: [device.sn], name: newName }));
    setName(newName);
  }, []);
  const askForName = () =>
    askName({
      title: t('mesh.nameIt'),
      id: device.sn,
      name,
      check: (typedName) => checkEditDeviceName(typedName, name),
      onConfirm: saveName.run,
    });
  const leave = () => {
    trackEvent(eventRecords.evClickMeshCompete);
    openHome(network);
  };
  const addAnother = () => {
    // Closes the previous search, so that Back doesn't lead to it.
    navigate('PrePareAddMesh', { network });
    navigate('FindMeshDevice', { network });
  };
  return (
    <LastPage title={t('mesh.meshDone')} lnid={network.lnid} onLeave={leave}>
      <ResultHeader tone="success" title={t('mesh.meshDoneTitle', { name })} text={t('mesh.meshDoneTips')} />
      <Rows>
        <Row icon="pencil" title={t('mesh.nameIt')} value={name} disabled={saveName.isBusy} onPress={askForName} />
        <Row icon="router-network" title={t('createNet.addAnother')} onPress={addAnother} />
      </Rows>
    </LastPage>
  );
}
