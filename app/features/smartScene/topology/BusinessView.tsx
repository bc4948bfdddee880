/*
 * Combines what is read about one VLAN with a map that runs as a web page. A press on the map
 * arrives as the command `clickVlanDevice`, is matched to a device and opens the port panel.
 * Closing that panel can lead on to the device's faults, and a fault leads to its repair. The open
 * device and the open fault are both kept here, so that the panel, the list of faults and the
 * fault sheet can hand over to each other.
 */
import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { Reading } from '#/components/screen/Reading';
import { Skeleton } from '#/components/screen/Skeleton';
import { space } from '#/components/theme';
import type { OvraWebViewRef } from '#/components/web/OvraWebView';
import { TopologyPage } from '#/components/web/TopologyPage';
import { useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import { toast } from '#/core/helpers/toast';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { BusinessAbnormality } from '#/services/cloud/businessMap';
import { callInTenant } from '#/services/cloud/tenants';
import { getVirtualDevList } from '#/services/cloud/topology';
import { BusinessInfo } from './BusinessInfo';
import { BusinessPortPanel } from './BusinessPortPanel';
import { detailKey, findDevice, type MapDevice, mapKey, readDetail, repair } from './businessMap';
import { FaultSheet } from './FaultSheet';
import { SsidStrip } from './SsidStrip';

type Props = {
  network: NetworkRecord;
  vlan: number;
  /**
   * Searched for the pressed device, together with the VLAN's own devices and the unmanaged ones.
   */
  devices: DeviceRecord[];
  onOpenSsid?: (ssid: string) => void;
  onAddSsid?: () => void;
};

/**
 * Shows a VLAN: its addresses and faults, the cloud's map of its devices, and its Wi-Fis. A press on a device or fault
 * opens a sheet about it, where the cloud can repair some faults.
 */
export function BusinessView({ network, vlan, devices, onOpenSsid, onAddSsid }: Props) {
  const t = I18n.t;
  // Needed to refresh the map after a repair. It is null while the web page isn't mounted, hence
  // the optional call.
  const map = useRef<OvraWebViewRef>(null);
  // Folding unmounts `BusinessInfo` but not the read, which belongs to this component. After
  // unfolding, `BusinessInfo` starts afresh from `startsOnFaults`.
  const [isFolded, setFolded] = useState(false);
  /** How many times the user has asked for the faults of a device. */
  const [faultRequests, setFaultRequests] = useState(0);
  // Set by a press in the list of faults, or by `closeDevice` if there is exactly one fault.
  // Undefined closes the sheet.
  const [fault, setFault] = useState<BusinessAbnormality>();
  const [clickDev, setClickDev] = useState<MapDevice>();
  // The page invalidates this same key when the removal of the VLAN fails, so both places must
  // build it with `detailKey`.
  const query = useRead(detailKey(network, vlan), () => readDetail(network, vlan));
  // The key has no VLAN in it, so all VLANs of a network share the result. Until it has been read,
  // `openDevice` searches an empty list in its place.
  const unmanagedDevices = useRead(['unmanaged devices', network.lnid], () =>
    callInTenant(network, () => getVirtualDevList(network.nimboGroupId)),
  );
  // The empty lists stand in until the detail has been read.
  const { abnormalList = [], deviceList = [], wirelessInfo = [] } = query.data ?? {};

  // The write gets `mapKey`, the key of the network's list of VLANs, because the warning signs on
  // the tabs come from that list and not from this VLAN's detail.
  const repairFault = useWrite(
    (repairedFault: BusinessAbnormality) => repair(network, vlan, repairedFault),
    mapKey(network),
    () => {
      // The map gets no faults through its props, so it has to be told to refresh.
      toast.showCenterTips(t('SmartSceneBusinessTopo.doWarnSuccess'));
      setFault(undefined);
      map.current?.refresh();
    },
  );
  // The value comes from the web page, so its type is unknown. The template makes it text for the
  // search: 123 becomes '123', and a missing one becomes 'undefined'.
  const openDevice = ({ sn }: { sn?: unknown }) => {
    const device = findDevice(`${sn}`, unmanagedDevices.data?.nodeList ?? [], deviceList, devices);
    trackEvent(eventRecords.evClickBusiTopoDev, device, { network });
    setClickDev(device);
  };
  /** With "lookWarn", the user wants to see the device's faults. */
  const closeDevice = (reason?: 'lookWarn', faults: BusinessAbnormality[] = []) => {
    // The panel closes in every case; without a reason, nothing else happens.
    setClickDev(undefined);
    if (!reason) return;
    if (faults.length === 1) return setFault(faults[0]);
    // Reached with no fault or with several. The list must be unfolded to be seen, and the higher
    // count, say from 0 to 1, changes the key of `BusinessInfo`, which mounts it again on the
    // faults.
    setFolded(false);
    setFaultRequests((count) => count + 1);
  };
  // The key of `BusinessInfo` also changes when the first faults arrive: 'false 0' becomes 'true
  // 0'. The strip of Wi-Fis waits until the read is no longer pending, because an empty list would
  // look like a VLAN without Wi-Fis.
  return (
    <>
      <View style={styles.info}>
        {isFolded ? null : (
          <Reading
            query={query}
            loading={
              <View style={styles.loading}>
                <Skeleton kind="rows" bare />
              </View>
            }
            failure={t('SmartSceneBusinessTopo.getBusiInfoFail')}
          >
            {(detail) => (
              <BusinessInfo
                key={`${abnormalList.length > 0} ${faultRequests}`}
                detail={detail}
                startsOnFaults={faultRequests > 0 || abnormalList.length > 0}
                onOpenFault={setFault}
              />
            )}
          </Reading>
        )}
        <Press
          aria-label={t(`SmartSceneBusinessTopo.${isFolded ? 'unfold' : 'fold'}`)}
          aria-expanded={!isFolded}
          reach={10}
          onPress={() => setFolded(!isFolded)}
          style={styles.fold}
        >
          <Iconfont name={isFolded ? 'xia' : 'shang'} size={20} color={Colors.text3} />
        </Press>
      </View>
      <TopologyPage
        ref={map}
        path="/bizmap"
        groupId={network.nimboGroupId}
        fields={{ vlan }}
        commands={{ clickVlanDevice: openDevice }}
      />
      {query.isPending ? null : (
        <SsidStrip ssids={wirelessInfo.map(({ ssid }) => ssid)} onOpen={onOpenSsid} onAdd={onAddSsid} />
      )}
      <FaultSheet
        fault={fault}
        isBusy={repairFault.isBusy}
        onRepair={repairFault.run}
        onClosed={() => setFault(undefined)}
      />
      <BusinessPortPanel network={network} clickDev={clickDev} pressedVlan={vlan} onClose={closeDevice} />
    </>
  );
}

const styles = StyleSheet.create({
  info: { paddingHorizontal: space.l, backgroundColor: Colors.bg3 },
  // As high as what is read.
  loading: { height: 146, justifyContent: 'center' },
  fold: { alignSelf: 'center', width: 64, height: 24, alignItems: 'center', justifyContent: 'center' },
});
