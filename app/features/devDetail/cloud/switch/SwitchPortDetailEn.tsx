import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Iconfont } from '#/components/icon/Iconfont';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Reading } from '#/components/screen/Reading';
import { Screen } from '#/components/screen/Screen';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { space, type } from '#/components/theme';
import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { speedText } from '#/core/helpers/rates';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import { demandList } from '#/services/cloud/cloudCall';
import { callInTenant } from '#/services/cloud/tenants';
import { getFlowShow } from '#/services/switch/cloud/ports';
import type { SwitchPort } from '#/services/switch/SwitchPort';
import { powerOf } from '../../blocks/PortLine';
import { portFaceOf } from '../../blocks/portFace';
import type { MapPort } from '../../blocks/portMapApi';
import { useDevice } from '../../common/useDevice';
import { restartPower } from '../../switch/portActions';
import { switchInUse } from '../../switch/switchInUse';
import { InfoFields } from '../blocks/InfoFields';
import { LastKnown } from '../blocks/LastKnown';
import { TrafficCard } from '../blocks/TrafficCard';
import { HOUR_MS } from '../blocks/timeline';
import { type CameraPort, colorOf, shortName, stateOf, toneOf, withCamera } from './cameraPorts';
import { switchPortsKey, useSwitchPorts } from './useSwitchPorts';

const fieldsOf = (port: MapPort) => {
  const t = I18n.t;
  const { text } = portFaceOf(port);
  return [
    { label: t('devDetailIntl.link'), value: t(text) },
    { label: t('devDetailIntl.speed'), value: speedText(port.speed) },
    {
      label: t('devDetailIntl.medium'),
      value: t(port.mediumType === 'Fiber' ? 'devDetailIntl.fibre' : 'devDetailIntl.copper'),
    },
    { label: 'PoE', value: powerOf(port.poeStatus) },
  ];
};

/** A device that a port supplies with power needs up to two minutes to start. */
const START_POLL_MS = { every: 5000, limit: 120_000 };

const states = { Up: 'common.normal', Down: 'switch.portFree', Abnormal: 'common.abnormal' };

/**
 * The page of one port of an enterprise switch: its state, the camera or recorder on it, and its traffic. If the port
 * supplies power, the user can restart that; the page then reads the port until the device is back.
 */
export default function SwitchPortDetailEn({ route }: ScreenProps<'SwitchPortDetailEn'>) {
  const t = I18n.t;
  const { network, sn, device, deviceName, item, timezone } = route.params;
  // `item` is the port as the list showed it.
  const { name } = item;
  const page = { network, item: device, fromNimbo: true };
  const { data: currentDevice = device } = useDevice(page);
  const [restartedAt, setRestartedAt] = useState(0);
  const isStarting = Date.now() - restartedAt < START_POLL_MS.limit;
  const query = useSwitchPorts(network, sn, isStarting ? START_POLL_MS.every : undefined);
  const { ports, cameras } = query.data ?? {};
  const port = ports?.find((otherPort) => otherPort.name === name);
  // While the port has no link, the cloud doesn't list its camera: the page keeps showing it.
  const cameraPort: CameraPort = port && cameras ? { ...item, ...withCamera(port, cameras) } : item;
  const { deviceType, ipOrMacAddress } = cameraPort;
  const deviceIcon = deviceType === 'NVR' ? 'nvr_new' : 'cameraNew';
  const alias = port?.alias || item.alias;
  useHeader({ title: alias || shortName(name), subtitle: deviceName });
  /** Restarts the port's power once the user has agreed. */
  const restart = async () => {
    if (!port || !alias) return;
    // The command counts ports from 0.
    const socket: SwitchPort = {
      alias,
      order: Number(port.order),
      port: Number(port.order) - 1,
      poeStatus: 'On',
    };
    await restartPower(switchInUse(page, true), socket, isOnlineNow(currentDevice), () => {
      setRestartedAt(Date.now());
      void query.refetch();
    });
  };
  const readTraffic = async () => {
    const end = Date.now();
    const span = { start: end - 24 * HOUR_MS, end, interfaceShort: alias ?? '' };
    const { data } = await ensureSuccess(callInTenant(network, () => getFlowShow(sn, network.nimboGroupId, span)));
    return demandList(data);
  };
  return (
    <Screen
      foot={
        port?.poeStatus === 'On' && alias ? (
          <Button onPress={() => void restart()}>{t('switch.rebootPoe')}</Button>
        ) : undefined
      }
      refreshing={query.isRefetching}
      onRefresh={() => void query.refetch()}
    >
      <LastKnown page={page} />
      <Card style={styles.head}>
        <Iconfont name={deviceType ? deviceIcon : 'duankou_shang'} size={36} color={colorOf(cameraPort)} />
        <View style={styles.words}>
          <View style={styles.line}>
            <Text style={type.title}>{deviceType || shortName(name)}</Text>
            <StatusBadge tone={toneOf(cameraPort)} text={t(states[stateOf(cameraPort)])} />
          </View>
          {ipOrMacAddress ? (
            <Text selectable style={type.text}>
              {ipOrMacAddress}
            </Text>
          ) : null}
        </View>
      </Card>
      <Reading query={query}>
        {() =>
          port ? (
            <Card title={shortName(name)}>
              <InfoFields fields={fieldsOf(port)} />
            </Card>
          ) : null
        }
      </Reading>
      {alias ? (
        <TrafficCard
          title={t('devDetailIntl.trafficSummary')}
          readKey={switchPortsKey(sn, 'traffic', alias)}
          read={readTraffic}
          timezone={timezone}
        />
      ) : null}
    </Screen>
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: space.l },
  words: { flex: 1, gap: 2 },
  line: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: space.s },
});
