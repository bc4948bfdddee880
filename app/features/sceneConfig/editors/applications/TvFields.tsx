import { Text, View } from 'react-native';
import { Card } from '#/components/screen/Card';
import { useIsFixed } from '#/components/screen/fieldContext';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { Constant } from '#/core/constants/Constant';
import { toast } from '#/core/helpers/toast';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { IPTV_MARK } from '#/model/scene/config/SceneChange';
import { FREE_PORT } from '#/model/scene/config/SceneSwitch';
import type { IptvItem } from '#/model/scene/config/SceneWorkConfig';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import { VlanField } from '../address/VlanField';
import { LanPorts } from '../ports/LanPorts';
import { deviceTitle, PortCard } from '../ports/PortCard';
import { PortFields } from '../ports/PortFields';
import type { NamedBusiness, PortMarks } from '../ports/portChoice';
import type { ItemPorts } from '../ports/usePorts';
import { toggleTvPort } from './iptvPorts';

/**
 * Returns what the user still has to choose for television, or undefined. `usesGateway`: it uses the gateway's own
 * ports, not those of switches.
 */
export const missingForTv = (ports: ItemPorts, { kivSelected }: IptvItem, usesGateway: boolean): string | undefined => {
  const words = (key: string) => I18n.t(`pageIPTV.${key}`);
  if (usesGateway) {
    if (!ports.marks.vuPortSelected.includes(IPTV_MARK)) return words('atLeastVuPort');
    return kivSelected.length ? undefined : words('atLeastPanelAP');
  }
  if (!ports.devSelected.length) return words('pleaseSelectDevice');
  return ports.hasPort || ports.hasHiddenPorts ? undefined : words('atLeastOnePort');
};

type Props = NetworkTarget & {
  item: IptvItem;
  onChange: (fields: Partial<IptvItem>) => void;
  ports: ItemPorts;
  /** The gateway, if television uses its own ports and not those of switches. */
  gateway?: DeviceRecord;
  vuLinkTlDevPorts?: number[];
  allItemList: NamedBusiness[];
};

/**
 * Lets the user choose the ports and the VLAN of television. With `gateway`, these are a LAN port of the gateway and
 * access points with a port; otherwise, ports of switches.
 */
export function TvFields({ network, fromNimbo, item, onChange, ports, gateway, ...more }: Props) {
  const t = I18n.t;
  const { vuLinkTlDevPorts = [], allItemList } = more;
  const { kivSelected, workName, vlan } = item;
  const isReadOnly = useIsFixed();
  // For each LAN port of the gateway: a mark of what uses it, and the number in its name.
  const { vuPortSelected, lanPortIdList } = ports.marks;
  const pressLanPort = (position: number) => {
    const newMarks = toggleTvPort(vuPortSelected, position);
    if (newMarks) ports.setMarks((current): PortMarks => ({ ...current, vuPortSelected: newMarks }));
    else toast.show(t('pageIPTV.atLeastPort'));
  };
  const lanPorts = lanPortIdList.map((id, position) => {
    const mark = vuPortSelected[position] ?? FREE_PORT;
    // The first port can't carry television.
    const isReserved = position === 0;
    const isChosen = mark === IPTV_MARK;
    return {
      id,
      isChosen,
      isTaken: mark > 0 && !isChosen,
      isManaged: !isReserved && !!vuLinkTlDevPorts[position],
      isReserved,
    };
  });
  const hasManagedDevices = vuLinkTlDevPorts.includes(1);
  return (
    <>
      {gateway ? (
        <>
          <View>
            <Text style={type.label}>{t('pageIPTV.selectOpticalModem')}</Text>
            <Text style={type.note}>{t('pageIPTV.firstPort')}</Text>
          </View>
          <PortCard
            device={gateway}
            title={deviceTitle({
              ...gateway,
              name: (Constant.isIntlVersion() && gateway.aliasName) || gateway.name,
            })}
            lines={hasManagedDevices ? ['taken', 'managed'] : ['taken']}
          >
            <LanPorts ports={lanPorts} onPress={pressLanPort} />
          </PortCard>
          <Rows note={t('pageIPTV.connectAPHelp')}>
            <Row
              title={t('pageIPTV.connectAP')}
              value={
                kivSelected.length || (
                  <Text style={[type.text, { color: Colors.danger5 }]}>{t('pageIPTV.pleaseSelect')}</Text>
                )
              }
              onlyShows={isReadOnly}
              onPress={() =>
                navigate('KivSelectPage', { network, fromNimbo, kivSelected, isReadOnly, refresh: onChange })
              }
            />
          </Rows>
        </>
      ) : (
        <PortFields {...{ ports, network, fromNimbo, workName, allItemList, vuLinkTlDevPorts }} />
      )}
      <Card>
        <VlanField title="VLAN ID" vlan={vlan} onChange={(newVlan) => onChange({ vlan: newVlan })} />
      </Card>
    </>
  );
}
