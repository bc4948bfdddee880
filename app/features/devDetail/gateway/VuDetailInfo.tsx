import { StyleSheet, View } from 'react-native';
import { Figure } from '#/components/screen/Figure';
import { space } from '#/components/theme';
import { transformDeviceInfo } from '#/core/helpers/deviceInfo';
import { rateOf, rateText, totalOf } from '#/core/helpers/rates';
import { navigate, type ScreenProps } from '#/core/navigation';
import { WIRELESS_ROUTER_GATEWAY_MODEL } from '#/core/productTypes';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { getStaInfoList } from '#/model/clients/getStaInfoList';
import { readAtMainDevice } from '#/model/onSite/mainDeviceSession';
import { clientsKey } from '#/model/readKeys';
import { DeviceFrame } from '../common/DeviceFrame';
import type { DevicePage } from '../common/devicePage';
import { RadioRows } from '../common/RadioRows';
import { useDevice } from '../common/useDevice';
import { clientsOf } from './clientsOf';
import { hasMesh, Mesh } from './Mesh';
import { PortsAndLines, useGateway } from './PortsAndLines';
import type { Gateway } from './readGateway';

function Figures({ page, gateway }: { page: DevicePage; gateway?: Gateway }) {
  const t = I18n.t;
  const { network, fromNimbo, item } = page;
  const readClients = () => getStaInfoList(network, fromNimbo);
  const { data } = useRead(clientsKey(network, `${fromNimbo}`, ''), () =>
    fromNimbo ? readClients() : readAtMainDevice(network, readClients),
  );
  const total = gateway?.rates && totalOf(gateway.rates);
  const down = rateOf(total?.down ?? 1e6);
  return (
    <View style={styles.figures}>
      <Figure
        label={t('devDetail.clientsNow')}
        value={data?.staList ? clientsOf(data.staList, item.serialNumber, gateway?.config).length : '–'}
        onPress={() => navigate('NetStaInfo', { network, fromNimbo })}
      />
      <Figure
        label={t('devDetail.download', { unit: down.unit })}
        value={total ? down.value : '–'}
        note={total && t('devDetail.upload', { rate: rateText(total.up) })}
      />
    </View>
  );
}

/** A gateway or home router. */
export default function VuDetailInfo({ route }: ScreenProps<'VuDetailInfo'>) {
  const page = route.params;
  const gateway = useGateway(page);
  const { deviceTypeName, online } = transformDeviceInfo(useDevice(page).data ?? page.item, page.fromNimbo);
  const hasRadios = online === 'ON' && deviceTypeName.includes(WIRELESS_ROUTER_GATEWAY_MODEL);
  return (
    <DeviceFrame page={page}>
      <Figures page={page} gateway={gateway.data} />
      <PortsAndLines page={page} />
      {hasRadios ? <RadioRows page={page} /> : null}
      {hasMesh(page) ? <Mesh page={page} /> : null}
    </DeviceFrame>
  );
}

const styles = StyleSheet.create({ figures: { flexDirection: 'row', gap: space.m } });
