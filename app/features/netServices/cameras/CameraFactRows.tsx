import { Image, StyleSheet, View } from 'react-native';
import { IconTile } from '#/components/screen/IconTile';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Skeleton } from '#/components/screen/Skeleton';
import { space } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n, numberText, withUnit } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { deviceTypeImg } from '#/model/catalog/productCatalog';
import { powerText } from '#/model/switch/panelRows';
import { CameraState } from './CameraRow';
import { type CameraFacts, type CameraInUse, readFacts } from './cameraPort';
import { cameraKey } from './cameras';
import { usePlaces } from './usePlaces';

const powerTexts = { On: 'common.on', Erroneous: 'common.abnormal', Unsupport: 'common.notSupport' };

const powerOf = ({ poeStatus, poeAdminStatus }: CameraFacts['port']) => {
  if (!poeStatus) return '';
  if (poeStatus !== 'Off') return I18n.t(powerTexts[poeStatus]);
  return I18n.t(poeAdminStatus === 'On' ? 'ipc.noPower' : 'common.off');
};

const packetText = (packets?: number) => (packets ? numberText(packets.toLocaleString('en')) : '--');

type Props = { camera: CameraInUse; isOnline: boolean };

/**
 * Shows what a camera's switch port reports: whether the camera is connected, its traffic, and the power that it gets
 * from the switch.
 */
export function CameraFactRows({ camera, isOnline }: Props) {
  const t = I18n.t;
  const placeOf = usePlaces(camera.network);
  const { network, sn, port: alias } = camera;
  const query = useRead([...cameraKey(network), 'port', sn, alias], () => readFacts(camera));
  return (
    <Reading query={query} loading={<Skeleton kind="rows" rows={10} />} failure={t('ipc.getIpcStateInfoFail')}>
      {({ model, up, down, port }) => {
        const power = powerOf(port);
        return (
          <Rows
            head={
              <View style={styles.way}>
                <IconTile name="cameraNew" tone={isOnline ? 'primary' : 'danger'} />
                <View style={[styles.cable, !isOnline && styles.dead]} />
                <Image source={deviceTypeImg(model)} resizeMode="contain" style={styles.switch} />
              </View>
            }
          >
            <Row title={t('ipc.ipcConnectStatus')} right={<CameraState isOnline={isOnline} />} />
            <Row title={placeOf(camera)} note={`${model} ${alias}`} />
            <Row title={t('common.up')} value={withUnit(up, 'Mbps')} />
            <Row title={t('common.down')} value={withUnit(down, 'Mbps')} />
            {power ? <Row title={t('ipc.powerStatus')} value={power} /> : null}
            {port.powerUsed ? <Row title={t('ipc.power')} value={powerText(port.powerUsed)} /> : null}
            <Row
              title={t('ipc.totalPackage')}
              value={`${packetText(port.totalInputPkts)} / ${packetText(port.totalOutputPkts)}`}
            />
          </Rows>
        );
      }}
    </Reading>
  );
}

const styles = StyleSheet.create({
  way: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: space.l },
  cable: { width: 64, borderTopWidth: 2, borderColor: Colors.success5 },
  dead: { borderStyle: 'dashed', borderColor: Colors.danger5 },
  switch: { width: 72, height: 44 },
});
