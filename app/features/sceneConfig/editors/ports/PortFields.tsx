/*
 * Leads from the choice of devices to the choice of their ports. Both results go into `ports`, the
 * state that the caller gets from `usePorts`: the device page reports to `setDevices`, the port
 * selector to `setPorts`. The selector appears only once `canChoose` is true, and draws the
 * `choice` that comes back from there.
 */
import { StyleSheet, Text } from 'react-native';
import { useIsFixed } from '#/components/screen/fieldContext';
import { Notice } from '#/components/screen/Notice';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import type { VirtualDevice } from '#/services/cloud/topology';
import type { NamedBusiness } from './portChoice';
import { ScenePortSelector } from './ScenePortSelector';
import type { ItemPorts } from './usePorts';

type Props = NetworkTarget & {
  ports: ItemPorts;
  workName: string;
  allItemList: NamedBusiness[];
  hasTopoSuccess?: boolean;
  gwDevList?: DeviceRecord[];
  /**
   * The list's presence decides, not its length: even an empty one lets the page offer unmanaged
   * devices.
   */
  vuLinkTlDevPorts?: number[];
  /** Unmanaged devices that can be chosen, too. Without it, none can. */
  virtualDevList?: VirtualDevice[];
};

/** Lets the user choose devices for a wired network or for television, and then the ports on these devices. */
export function PortFields({ ports, allItemList, vuLinkTlDevPorts, ...picker }: Props) {
  const t = I18n.t;
  const { devSelected, virtualDevSelected, canChoose, hasPort, choice, marks } = ports;
  // Doesn't block the row. A user who may only look can still open the device page, which is told
  // to be read-only.
  const isReadOnly = useIsFixed();
  // Counts managed and unmanaged devices together. At 0 the row asks for a choice in red, unless
  // `hasPort` is true.
  const count = devSelected.length + virtualDevSelected.length;
  // `picker` carries the remaining props to the page, such as the network and `gwDevList`. The
  // page answers through the `getSelectDev` callback.
  const openDeviceChoice = () =>
    navigate('PageSelectDev', {
      ...picker,
      canSelectVirualDev: !!picker.virtualDevList,
      devSelected,
      virtualDevSelected,
      loqDevList: marks.loqDevList,
      isReadOnly,
      getSelectDev: ports.setDevices,
    });
  return (
    <>
      <Rows note={count || hasPort ? undefined : t('pageSceneLineNetItem.devicesHelp')}>
        <Row
          title={t('pageIPTV.deviceSelect')}
          value={count || (hasPort ? undefined : <Text style={styles.missing}>{t('pageIPTV.pleaseSelect')}</Text>)}
          onlyShows={isReadOnly}
          onPress={openDeviceChoice}
        />
      </Rows>
      {ports.hasHiddenPorts ? <Notice text={t('pageSceneLineNetItem.offlinePorts')} /> : null}
      {canChoose ? (
        <ScenePortSelector
          scene="customize"
          isCustomizeNet
          isShowSave={false}
          network={picker.network}
          initState={choice}
          vuLinkTlDevPorts={vuLinkTlDevPorts}
          allItemList={allItemList}
          getFinalState={ports.setPorts}
        />
      ) : null}
    </>
  );
}

const styles = StyleSheet.create({ missing: { ...type.text, color: Colors.danger5 } });
