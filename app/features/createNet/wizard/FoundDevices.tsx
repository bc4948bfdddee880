/*
 * Shows the result of a search for new devices: a count, a drawn topology, a row for conflicting
 * devices and optional help. The drawing starts from the topology data that came with the search,
 * and is replaced if a later read finds a switch that the main device doesn't list. A press on a
 * symbol filters the device list by layer and product class and opens the matches in a sheet,
 * while the added switch is handed to the caller. The search result itself is never changed here.
 */
import { useState } from 'react';
import { FlatList, StyleSheet, Text, View } from 'react-native';
import { DeviceRow } from '#/components/device/DeviceRow';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { SheetHead } from '#/components/overlay/SheetHead';
import { Card } from '#/components/screen/Card';
import { Phrase } from '#/components/screen/Phrase';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { space, type } from '#/components/theme';
import { NetTopologyPlus } from '#/components/topology/NetTopologyPlus';
import { Colors } from '#/core/constants/Colors';
import { macText } from '#/core/helpers/mac';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { useRead } from '#/core/useRead';
import { findHiddenSwitch } from '#/features/upgrade';
import type { NewDevices } from '#/model/create/types';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getDeviceBylayer } from '#/model/devices/deviceFilters';
import { createNetTopologyPlusData } from '#/model/topology/drawing';
import { HIDDEN_SWITCH, layerOf, withHiddenSwitch } from '#/model/topology/layers';
import type { LayerName, TopoDrawItem } from '#/model/topology/TopoLayer';

/**
 * Translates a layer of the drawing into the mode that `getDeviceBylayer` filters by. A layer
 * without an entry is looked up as 'UNKNOWN'. The access point layer needs a second lookup for
 * wired bridges, which `devicesOf` adds.
 */
const layerModes: { [Layer in LayerName]?: string } = {
  gwLayer: 'ROUTER',
  acLayer: 'AC',
  switchLayer: 'SWITCH',
  apLayer: 'AP',
};

/** Returns the devices behind one block of the topology. */
const devicesOf = (allDevices: DeviceRecord[], { levelType, productClass }: TopoDrawItem) => [
  ...getDeviceBylayer(allDevices, layerModes[levelType] ?? 'UNKNOWN', 'ON', productClass),
  ...(levelType === 'apLayer' ? getDeviceBylayer(allDevices, 'wiredBridge', 'ON', productClass) : []),
];

/**
 * This is a function, so that the texts are looked up at each drawing and not once when the module
 * loads. The titles also serve as React keys, so they must differ from each other.
 */
const missingDeviceHelp = () => {
  const t = I18n.t;
  return [
    { title: t('createNet3.missingPower'), note: t('createNet3.missingPowerText') },
    { title: t('createNet3.missingCable'), note: t('createNet3.missingCableText') },
    { title: t('createNet3.missingUsed'), note: t('createNet3.missingUsedText') },
  ];
};

/** Returns the topology, with a switch that only newer firmware of the main device would list. */
const useTopology = ({ network, topoData }: NewDevices, findsHiddenSwitch: boolean) => {
  const { layers = [], mainDeviceSn = '' } = network;
  // A switch can only be missing from the drawing if the layer counts none. With a `totalCount` of
  // 2, `mayHideSwitch` is false and no search is made; with 0 it depends on whether the caller
  // handles such a switch.
  const mayHideSwitch = findsHiddenSwitch && !layerOf(layers, 'switchLayer').totalCount;
  // The flag is part of the key, because a "no" that was given without searching must not be
  // reused once a search is wanted. If the flag is false, `&&` stops before `findHiddenSwitch` is
  // called.
  const { data } = useRead(['hiddenSwitch', mainDeviceSn, `${mayHideSwitch}`], async () => ({
    isThere: mayHideSwitch && (await findHiddenSwitch(network, false)),
  }));
  // While the read is under way, or if it fails without earlier data, the original drawing stays,
  // so the page never waits for this search.
  return data?.isThere ? createNetTopologyPlusData(withHiddenSwitch(layers)) : topoData;
};

type Props = {
  newDevices: NewDevices;
  onConflicts: () => void;
  /** The user presses a switch that the main device can't list. Without it, none is looked for. */
  onHiddenSwitch?: () => void;
  /** False if the header leads to more help. */
  hasHelp: boolean;
};

/**
 * Draws the new devices as a topology, where a press lists the devices behind a symbol. At a switch that the main
 * device can't list, it calls `onHiddenSwitch` instead. Below the topology: the devices that belong to other networks,
 * and help if a device is missing.
 */
export function FoundDevices({ newDevices, onConflicts, onHiddenSwitch, hasHelp }: Props) {
  const t = I18n.t;
  const { resultCount, deviceList, conflictCount, conflictList } = newDevices;
  // The list also decides whether the sheet is open: dismissing it empties the list, and a symbol
  // without matching devices opens nothing.
  const [shownDevices, setShownDevices] = useState<DeviceRecord[]>([]);
  const [isHelping, setHelping] = useState(false);
  // This is undefined if the list is empty. Its device type is shown only for exactly one
  // conflict; with two or more, the row gets an empty device, as one type couldn't stand for all.
  const [firstConflict] = conflictList;
  // Only the presence of the callback counts here, so a new function at each render doesn't start
  // another read.
  const topoData = useTopology(newDevices, !!onHiddenSwitch);
  return (
    <>
      <Card>
        <Text role="heading" style={type.title}>
          <Phrase text="createNet3.detect" params={{ count: resultCount }} marks={{ count: styles.count }} />
        </Text>
        <Text style={type.note}>{t('createNet3.supportTopoTip')}</Text>
        <View style={styles.topology}>
          <NetTopologyPlus
            topoData={topoData}
            isSpecial
            getDeviceListCb={(item) =>
              item.productClass === HIDDEN_SWITCH ? onHiddenSwitch?.() : setShownDevices(devicesOf(deviceList, item))
            }
          />
        </View>
      </Card>
      {conflictCount ? (
        <Rows>
          <DeviceRow
            device={conflictCount === 1 && firstConflict ? { deviceType: firstConflict.deviceType } : {}}
            name={t('createNet2.needManuallyImport')}
            right={<StatusBadge tone="warning" text={`${conflictCount}`} />}
            onPress={onConflicts}
          />
        </Rows>
      ) : null}
      {hasHelp ? (
        <Rows>
          <Row
            title={t('createNet3.findNoDevice')}
            icon="help-circle"
            unfolded={isHelping}
            onPress={() => {
              // `isHelping` still holds the state before the press, so opening the help is tracked
              // and closing it is not.
              if (!isHelping) trackEvent(eventRecords.evClickNoDeviceTip3);
              setHelping(!isHelping);
            }}
          />
          {isHelping ? missingDeviceHelp().map((answer) => <Row key={answer.title} {...answer} />) : null}
        </Rows>
      ) : null}
      <ModalSheet
        isOpen={!!shownDevices.length}
        position="bottom"
        label={t('createNet2.deviceList')}
        onDismiss={() => setShownDevices([])}
      >
        {(close) => (
          <>
            <SheetHead title={t('createNet2.deviceList')} onClose={close} />
            <FlatList
              data={shownDevices}
              keyExtractor={({ serialNumber }) => serialNumber}
              renderItem={({ item: { serialNumber, productClass, mac, isDirect } }) => (
                <DeviceRow
                  device={{ productClass }}
                  name={productClass}
                  badge={isDirect ? <StatusBadge tone="primary" text={t('createNet2.selfConnection')} /> : undefined}
                  notes={[serialNumber && labelled('SN', serialNumber), mac && labelled('MAC', macText(mac))]}
                />
              )}
            />
          </>
        )}
      </ModalSheet>
    </>
  );
}

/**
 * The key `count` colours the number in the heading through `marks`. The topology's margin becomes
 * negative once `space.l` exceeds 5, which lets the drawing reach beyond the card's content: a
 * value of 16, for instance, would give 10 - 32 = -22 at each side.
 */
const styles = StyleSheet.create({
  count: { color: Colors.primary5 },
  // The drawing is as wide as the window without 10 at each side.
  topology: { marginHorizontal: 10 - 2 * space.l },
});
