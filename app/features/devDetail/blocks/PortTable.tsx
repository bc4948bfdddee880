import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { ask } from '#/components/overlay/ask';
import { Card } from '#/components/screen/Card';
import { Unfold } from '#/components/screen/Unfold';
import { space } from '#/components/theme';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import type { ShownPort } from '#/model/switch/panelRows';
import { deviceLinkType } from '#/model/switch/portLinkType';
import { sortDataByValue, sortMapBase } from '#/model/switch/sortPorts';
import { type Column, PortColumns } from './PortColumns';
import { PortRow } from './PortRow';
import { useGrowing } from './useGrowing';

export type PortListProps = {
  /** In port order. Pass the same list until the ports are read again: a new one undoes the user's sorting. */
  portListArr: ShownPort[];
  /** Ports of the switch can supply power. */
  isSupportPoe: boolean;
  /** The switch is a smart one. */
  isLoq: boolean;
  /** "ON" if the switch is online. */
  online: string;
  /** What is known of the devices on the ports. Unless it is empty, rows show icons for them. */
  portLinkData?: readonly unknown[];
  restartPort: (port: ShownPort) => void;
  /** `isSetDevLink`: the port's page first asks which device is connected. */
  onMoreDetail?: (port: ShownPort, isSetDevLink: boolean) => void;
  /** Called if the user confirms the recognised device. Without it, the question isn't asked. */
  onKindRight?: (port: ShownPort) => void;
  /** The user has confirmed the kind of a device, which is being saved. */
  isSavingKind?: boolean;
};

type Props = PortListProps & {
  /** Which ports are listed. Without it, all are. */
  isShown?: (port: ShownPort) => boolean;
  /** Which ports have a page to open. Without it, all have. */
  hasDetails?: (port: ShownPort) => boolean;
  /** The numbers of ports whose camera needs attention. */
  ipcWarnPort?: number[];
};

/** Returns the list before the user has sorted it. `sourcePorts`: the list that was passed, to notice a new one. */
const unsortedList = (sourcePorts: ShownPort[]) => ({
  sourcePorts,
  rows: sourcePorts,
  sortMarks: structuredClone(sortMapBase),
});

/**
 * A table of a switch's ports with their state, rate and power, by which the user can sort it. At first only one row is
 * shown; a button below unfolds the others. `isLoq`: the switch is a smart one.
 */
export function PortTable(props: Props) {
  const { portListArr, isSupportPoe, isLoq, online, portLinkData = [], ipcWarnPort = [] } = props;
  const { restartPort, onMoreDetail, onKindRight, isSavingKind } = props;
  const { isShown = () => true, hasDetails = () => true } = props;
  const t = I18n.t;
  const [isOpen, setOpen] = useState(false);
  const [lastList, setList] = useState(() => unsortedList(portListArr));
  // If the ports were read again, the table starts unsorted.
  const list = lastList.sourcePorts === portListArr ? lastList : unsortedList(portListArr);
  const rows = list.rows.filter(isShown);
  const drawnCount = useGrowing(isOpen ? rows.length : 1);

  const sort = (column: Column | 'port') => {
    const { portArray, sortMap } = sortDataByValue(column, list.rows, structuredClone(list.sortMarks));
    setList({ sourcePorts: portListArr, rows: portArray, sortMarks: sortMap });
  };
  const toggle = () => {
    const motion = t(isOpen ? 'devDetail.allPutAway' : 'devDetail.viewMore');
    trackEvent(isLoq ? eventRecords.evSetLoq : eventRecords.evSetFep, { motion });
    setOpen(!isOpen);
  };
  /** Asks whether the device on a port was recognised correctly. If not, the user can correct it on the port's page. */
  const confirmKind = (port: ShownPort) => {
    const { deviceName } = deviceLinkType(`${port.typeAuto ?? ''}`);
    ask({
      title: t('common.notice'),
      message: t('devDetail.downConnTypeAtypical', { deviceNameEn: deviceName }),
      buttons: [
        { text: t('common.cancel'), style: 'cancel' },
        { text: t('devDetail.goUpdate'), onPress: () => onMoreDetail?.(port, true) },
        { text: t('devDetail.kindRight'), onPress: () => onKindRight?.(port) },
      ],
    });
  };
  const openDetails = onMoreDetail && ((port: ShownPort) => onMoreDetail(port, false));

  return (
    <Card style={styles.card}>
      <PortColumns marks={list.sortMarks} hasPower={isSupportPoe} onSort={sort} />
      <View>
        {rows.slice(0, drawnCount).map((port) => (
          <PortRow
            key={`${port.slot ?? ''} ${port.port}`}
            port={port}
            hasPower={isSupportPoe}
            canRestart={port.poeStatus === 'On' && online === 'ON'}
            isLoq={isLoq}
            showsKinds={!!portLinkData.length}
            warns={ipcWarnPort.includes(port.order)}
            onRestart={restartPort}
            onDetails={hasDetails(port) ? openDetails : undefined}
            onConfirmKind={onKindRight && confirmKind}
            isSavingKind={isSavingKind}
          />
        ))}
      </View>
      {rows.length > 1 ? (
        <Unfold text={t(isOpen ? 'devDetail.allPutAway' : 'devDetail.viewMore')} isOpen={isOpen} onPress={toggle} />
      ) : null}
    </Card>
  );
}

const styles = StyleSheet.create({
  card: { paddingBottom: 0, gap: space.s },
});
