import { StyleSheet, View } from 'react-native';
import { readAtMainDevice } from '#/components/network/mainDeviceSession';
import { Figure } from '#/components/screen/Figure';
import { Reading } from '#/components/screen/Reading';
import { Skeleton } from '#/components/screen/Skeleton';
import { space } from '#/components/theme';
import { transformDeviceInfo } from '#/core/helpers/deviceInfo';
import { ipToLong } from '#/core/helpers/ipv4';
import { checkTolvarPorductByOui } from '#/core/helpers/mac';
import { navigate, type ScreenProps } from '#/core/navigation';
import { WIRELESS_ROUTER_GATEWAY_MODEL } from '#/core/productTypes';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { getStaInfoList, type StaInfo } from '#/features/clients';
import type { WanLanConfig } from '#/services/device/wanLan';
import { DeviceFrame } from '../common/DeviceFrame';
import type { DevicePage } from '../common/devicePage';
import { RadioRows } from '../common/RadioRows';
import { deviceKey, useDevice } from '../common/useDevice';
import { Lines } from './Lines';
import { hasMesh, Mesh } from './Mesh';
import { Ports } from './Ports';
import { rateOf, rateText, totalOf } from './rates';
import { type Gateway, readGateway } from './readGateway';

/** Whether the address lies in one of the gateway's own networks. Until these are known, every one does. */
const isInside = (ip: string, config?: WanLanConfig) =>
  !config?.lan?.length ||
  config.lan.some(({ ipaddr = '', netmask = '' }) => {
    const mask = ipToLong(netmask);
    return (ipToLong(ip) & mask) === (ipToLong(ipaddr) & mask);
  });

/** The gateway's clients without the maker's own devices. */
const clientsOf = (list: StaInfo[], sn: string, config?: WanLanConfig) =>
  list.filter((client) => {
    const { mac, userIp, ip = '' } = client;
    return !checkTolvarPorductByOui(mac) && (!client.sn || client.sn === sn || isInside(userIp || ip, config));
  });

function Figures({ page, gateway }: { page: DevicePage; gateway?: Gateway }) {
  const t = I18n.t;
  const { network, fromNimbo, item } = page;
  const readClients = () => getStaInfoList(network, fromNimbo);
  const { data } = useRead(['clients', network.lnid, `${fromNimbo}`, ''], () =>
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
  const read = useRead([...deviceKey(page), 'ports'], () => readGateway(page));
  const { deviceTypeName, online } = transformDeviceInfo(useDevice(page).data ?? page.item, page.fromNimbo);
  const hasRadios = online === 'ON' && deviceTypeName.includes(WIRELESS_ROUTER_GATEWAY_MODEL);
  return (
    <DeviceFrame page={page}>
      <Figures page={page} gateway={read.data} />
      <Reading read={read} failure={I18n.t('netInfo.getVuPortInfoFail')} loading={<Skeleton kind="block" />}>
        {({ ports, poe, rates, config }) => (
          <>
            <Ports rows={[ports]} poe={deviceTypeName.includes('-P') ? poe : undefined} />
            <Lines rates={rates} wan={config?.wan} />
          </>
        )}
      </Reading>
      {hasRadios ? <RadioRows page={page} /> : null}
      {hasMesh(page) ? <Mesh page={page} /> : null}
    </DeviceFrame>
  );
}

const styles = StyleSheet.create({ figures: { flexDirection: 'row', gap: space.m } });
