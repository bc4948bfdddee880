import { StyleSheet, View } from 'react-native';
import { StatCard } from '#/components/screen/StatCard';
import { space } from '#/components/theme';
import { getDeviceName, transformDeviceInfo } from '#/core/helpers/deviceInfo';
import { speedText } from '#/core/helpers/rates';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { portTitle } from '#/model/switch/portPlace';
import { getStaInfoByDeviceSn } from '#/services/cloud/clients';
import { callInTenant } from '#/services/cloud/tenants';
import { findParent, findUplink } from '../switch/findFeed';
import { type DevicePage, navigationToDevDetail } from './devicePage';
import { deviceKey, useDevice } from './useDevice';

type Props = { page: DevicePage };

/**
 * Shows how many clients an access point has now, or "–". A press lists them. Through the cloud (`fromNimbo`) the
 * number is read, on site it is that of the device's record.
 */
function ClientCount({ page }: Props) {
  const { network, fromNimbo, item } = page;
  const { staNumT } = transformDeviceInfo(useDevice(page).data ?? item, fromNimbo);
  const { data } = useRead([...deviceKey(page), 'clientCount'], async () => {
    if (!fromNimbo) return {};
    const reply = await callInTenant(network, () => getStaInfoByDeviceSn([item.serialNumber]));
    return { total: reply.success ? reply.dataList?.[0]?.total : undefined };
  });
  return (
    <StatCard
      label={I18n.t('devDetail.clientsNow')}
      value={data?.total ?? staNumT ?? '–'}
      onPress={() => navigate('NetStaInfo', { network, fromNimbo, info: item })}
    />
  );
}

/**
 * Shows the speed of the port to which an access point is connected, with the name of the port and its switch. A press
 * opens the switch's page. "–" stands for a speed that isn't known.
 */
function Uplink({ page }: Props) {
  const t = I18n.t;
  const key = [...deviceKey(page), 'uplink'];
  const { data: parentData, isFetching: isFindingParent } = useRead(key, async () => ({
    parent: await findParent(page),
  }));
  const parent = parentData?.parent;
  // A read of its own, because a switch takes some seconds to answer.
  const portKey = [...key, parent?.serialNumber ?? ''];
  const { data: uplink, isFetching } = useRead(portKey, async () => ({ port: await findUplink(page, parent) }));
  const port = uplink?.port;
  const portText = port ? portTitle(port) : (isFindingParent || isFetching) && t('Common.loading');
  const otherEnd = [parent && getDeviceName(parent), portText];
  return (
    <StatCard
      label={t('switch.top')}
      value={port?.speed ? speedText(port.speed) : '–'}
      note={otherEnd.filter(Boolean).join(' · ')}
      onPress={parent && (() => void navigationToDevDetail(page.network, parent, true))}
    />
  );
}

/** An access point's clients and uplink. */
export const PointFigures = ({ page }: Props) => (
  <View style={styles.figures}>
    <ClientCount page={page} />
    {page.fromNimbo ? <Uplink page={page} /> : null}
  </View>
);

const styles = StyleSheet.create({ figures: { flexDirection: 'row', gap: space.m } });
