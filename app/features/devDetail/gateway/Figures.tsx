/*
 * Draws the headline cards at the top of a router or gateway page. `Clients` reads the network's
 * client list itself, through the cloud or at the main device, and counts what `clientsOf` keeps.
 * `Figures` reads nothing: the page hands it the rates of the lines, and it shows their sum after
 * its children, where pages put `Clients`.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { StatCard } from '#/components/screen/StatCard';
import { space } from '#/components/theme';
import { type Rate, rateText, totalOf } from '#/core/helpers/rates';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { getStaInfoList } from '#/model/clients/getStaInfoList';
import { readAtMainDevice } from '#/model/onSite/mainDeviceSession';
import { clientsKey } from '#/model/readKeys';
import type { WanLanConfig } from '#/services/device/wanLan';
import type { DevicePage } from '../common/devicePage';
import { clientsOf } from './clientsOf';

/** How many clients the device has. A press opens those of the network. */
export function Clients({ page, config }: { page: DevicePage; config?: WanLanConfig }) {
  const { network, fromNimbo, item } = page;
  const readClients = () => getStaInfoList(network, fromNimbo);
  const { data } = useRead(clientsKey(network, `${fromNimbo}`, ''), () =>
    fromNimbo ? readClients() : readAtMainDevice(network, readClients),
  );
  // Without `config`, `clientsOf` can't compare addresses with the device's networks, so clients
  // reported by other devices count too. The number may therefore drop once the settings arrive.
  return (
    <StatCard
      label={I18n.t('devDetail.clientsNow')}
      value={data?.staList ? clientsOf(data.staList, item.serialNumber, config).length : '–'}
      onPress={() => navigate('NetStaInfo', { network, fromNimbo })}
    />
  );
}

/** The total rates of all Internet lines, beside other figures. */
export function Figures({ rates, children }: { rates?: Rate[]; children?: ReactNode }) {
  const t = I18n.t;
  // Stays undefined until the rates are known, which gives a dash and no upload note instead of a
  // false zero.
  const total = rates && totalOf(rates);
  return (
    <View style={styles.figures}>
      {children}
      <StatCard
        label={t('devDetail.download')}
        value={total ? rateText(total.down) : '–'}
        note={total && t('devDetail.upload', { rate: rateText(total.up) })}
      />
    </View>
  );
}

const styles = StyleSheet.create({ figures: { flexDirection: 'row', gap: space.m } });
