import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { Button } from '#/components/kit/Button';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { SheetHead } from '#/components/overlay/SheetHead';
import { Reading } from '#/components/screen/Reading';
import { Skeleton } from '#/components/screen/Skeleton';
import { hairline, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { cacuNetMaskNum } from '#/core/helpers/ipv4';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { atCloud } from '#/model/cloud/atCloud';
import { gatewaySnOf } from '#/model/devices/gatewaySnOf';
import { readVlanPools } from '#/model/scene/smart/asking';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { demandList } from '#/services/cloud/cloudCall';
import { getAllNetBindInfo } from '#/services/cloud/ipManagement';

type Props = { network: NetworkRecord };

const words = (key: string) => I18n.t(`IpManager.${key}`);

/** Returns for each VLAN how many of its clients have a bound address. */
const readBoundCounts = async (network: NetworkRecord) => {
  const vlans = await readVlanPools(network, true);
  const subnets = vlans.flatMap(({ gwSviIpAddr: ip, gwSviMask: mask = '', desc }) => (ip ? [{ ip, mask, desc }] : []));
  return demandList((await atCloud(network, () => getAllNetBindInfo(gatewaySnOf(network), subnets))).data);
};

/**
 * Draws a row of the table of VLANs. `counts`: how many clients have an address bound to them and how many have none,
 * or the titles of these two columns. The second count is red unless it is 0.
 */
const CountRow = ({ name, note, counts }: { name: string; note?: string; counts: (string | number)[] }) => (
  <View style={styles.line}>
    <View style={styles.name}>
      <Text style={note ? type.text : type.note}>{name}</Text>
      {note ? <Text style={type.note}>{note}</Text> : null}
    </View>
    {counts.map((count, index) => (
      <Text
        key={index ? 'unbound' : 'bound'}
        style={[
          typeof count === 'number' ? type.label : type.note,
          styles.count,
          index > 0 && !!Number(count) && styles.out,
        ]}
      >
        {count}
      </Text>
    ))}
  </View>
);

/**
 * Shows for each VLAN how many clients have an address bound to them, and how many have none: these lose the Internet
 * if only bound clients are let in.
 */
function UnboundClients({ network }: Props) {
  const query = useRead(['bound', network.lnid], () => readBoundCounts(network));
  return (
    <Reading query={query} loading={<Skeleton kind="rows" bare />} failure={words('boundNotRead')}>
      {(subnets) => (
        <>
          <CountRow name={words('netName')} counts={[words('bindedSta'), words('unbindSta')]} />
          {subnets.map(({ desc, ip, mask, ipBindedCount, ipNotBindedCount }) => (
            <CountRow
              key={ip}
              name={desc}
              note={`${ip}/${cacuNetMaskNum(mask)}`}
              counts={[ipBindedCount, ipNotBindedCount]}
            />
          ))}
        </>
      )}
    </Reading>
  );
}

/** Shows how many clients have no address bound to them, and asks the user to confirm that these lose the Internet. */
export const LimitSheet = ({
  network,
  isOpen,
  onClosed,
  onConfirm,
}: Props & { isOpen: boolean; onClosed: () => void; onConfirm: () => void }) => (
  <ModalSheet isOpen={isOpen} position="bottom" label={I18n.t('IpManageDetail.limitOn')} onClosed={onClosed}>
    {(close) => (
      <>
        <SheetHead title={I18n.t('IpManageDetail.limitOn')} onClose={close} />
        <ScrollView style={styles.list} contentContainerStyle={styles.body}>
          <Text style={type.text}>{I18n.t('IpManageDetail.limitOnText')}</Text>
          <UnboundClients network={network} />
        </ScrollView>
        <View style={styles.foot}>
          <Button
            type="danger"
            onPress={() => {
              onConfirm();
              close();
            }}
          >
            {words('confirmSet')}
          </Button>
        </View>
      </>
    )}
  </ModalSheet>
);

const styles = StyleSheet.create({
  list: { flexGrow: 0, flexShrink: 1 },
  body: { paddingHorizontal: space.l, gap: space.s },
  line: { ...hairline, flexDirection: 'row', alignItems: 'center', gap: space.s, paddingVertical: space.s },
  name: { flex: 1 },
  count: { width: 76, textAlign: 'right' },
  out: { color: Colors.danger5 },
  foot: { padding: space.l },
});
