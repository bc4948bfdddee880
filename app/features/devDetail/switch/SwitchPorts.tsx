import { memo, useState } from 'react';
import { useSelector } from 'react-redux';
import { LateNotice } from '#/components/screen/LateNotice';
import { Notice } from '#/components/screen/Notice';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { navigateByName } from '#/core/navigation';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import type { StoreState } from '#/core/store/types';
import { I18n, withUnit } from '#/core/text/I18n';
import { markPorts } from '#/model/switch/markPorts';
import { type ShownPort, setPowerDw } from '#/model/switch/panelRows';
import { recognisedKind } from '#/model/switch/portLinkType';
import { placeOf } from '#/model/switch/portPlace';
import { DevDetailPanel, DevDetailPortList, DevDetailSlotPanel, DevDetailSlotPortList } from '../blocks';
import { readMarks } from './details';
import { PortCard } from './PortCard';
import { restartPower } from './portActions';
import { SignsSheet } from './SignsSheet';
import { SwitchTools } from './SwitchTools';
import type { SwitchSession, SwitchState } from './session';
import { type SwitchInUse, trackSwitch } from './switchInUse';
import { openPort } from './tools';
import { UnusualTraffic } from './UnusualTraffic';
import { useSwitch } from './useSwitch';

/** Presses on the number of ports that show or hide the advanced tools. */
const ADVANCED_PRESSES = 3;

/** `session`: reads and changes the switch while its page is open. `state`: what is known of the switch. */
type Props = { device: SwitchInUse; session: SwitchSession; state: SwitchState };

/**
 * Rows with the power of all ports, the rates of the uplink, and the number of alarms, which a press lists. What a
 * switch doesn't have is left out.
 */
const Totals = memo(({ device, state: { panel, details, shown } }: Pick<Props, 'device' | 'state'>) => {
  const { power } = details;
  const { alarms: diagnosisInfo } = panel;
  const uplink = shown.list.find((port) => port.uplink);
  const suppliesPower = shown.isSupportPoe || !!power?.max;
  if (!uplink && !suppliesPower && !diagnosisInfo.length) return null;
  const rates = uplink && {
    up: withUnit(uplink.outBits ?? '--', 'Mbps'),
    down: withUnit(uplink.inBits ?? '--', 'Mbps'),
  };
  return (
    <Rows>
      {suppliesPower ? (
        <Row
          title={I18n.t('devDetail.poeTotal')}
          value={
            power?.max ? I18n.t('devDetail.poeOf', { used: setPowerDw(power.used), max: setPowerDw(power.max) }) : '–'
          }
        />
      ) : null}
      {uplink ? (
        <Row
          title={I18n.t('devDetail.uplinkPort', { port: placeOf(uplink) })}
          // Beside the title, longer figures would take another line and move what stands below.
          note={I18n.t('devDetail.uplinkRates', rates)}
        />
      ) : null}
      {diagnosisInfo.length ? (
        <Row
          title={I18n.t('devDetail.alarms')}
          value={diagnosisInfo.length}
          onPress={() => navigateByName('DiagnosisInfoList', { ...device, diagnosisInfo })}
        />
      ) : null}
    </Rows>
  );
});

/** Notes that the user knows how to use the panel. */
const noteFirstPress = () => store.dispatch(appActions.isFirstLoqDetail(1));

/** A notice that explains the page of the user's first smart switch, until he has pressed a port or "Got it". */
const FirstSteps = () => {
  const isNew = useSelector(({ app }: StoreState) => !app.isFirstLoqDetail);
  if (!isNew) return null;
  return (
    <Notice
      tone="primary"
      text={I18n.t('devDetail.firstSwitch')}
      action={I18n.t('common.gotit')}
      onAction={noteFirstPress}
    />
  );
};

/**
 * The picture of a switch, with the port that the user has pressed there, all ports as a list, and the tools. A switch
 * with several boards (`isChassis`) has a picture of each.
 */
function Ports({ device, session, state }: Props) {
  const { panel, details, shown, staleReason } = state;
  const { slots, list, isSupportPoe } = shown;
  const [chosenNumber, setChosenNumber] = useState<number>();
  const [pressCount, setPressCount] = useState(0);
  const [isExplaining, setExplaining] = useState(false);
  const chosenPort = list.find(({ port }) => port === chosenNumber);
  const isAdvanced = Math.floor(pressCount / ADVANCED_PRESSES) % 2 === 1;
  /** Counts presses on the number of ports: three of them show or hide the advanced tools. */
  const clickBan = () => {
    trackSwitch(device, I18n.t('devDetail.clickPanel'));
    setPressCount(pressCount + 1);
  };
  const panelProps = {
    portNumber: list.length,
    chosen: chosenNumber,
    clickBan,
    isShowTips: () => setExplaining(true),
    portList: slots,
  };
  const onPortPress = ({ port: number }: ShownPort) => {
    setChosenNumber(number === chosenNumber ? undefined : number);
    if (device.isLoq) noteFirstPress();
  };
  const open = (port: ShownPort, isSetDevLink = false) => void openPort(device, session, port, isSetDevLink);
  /** Notes that the device on a port was recognised correctly. */
  const confirmKind = useWrite(
    async (port: ShownPort) => {
      await markPorts(device, [port.alias], recognisedKind(port));
      void session.run(readMarks);
    },
    [],
    () => toast.showCenterTips(I18n.t('switch.linkMarked')),
  );
  const { vlanMode, scene } = details;
  const isReadOnly = vlanMode === 'onlyRead';
  const listProps = {
    portListArr: list,
    isSupportPoe,
    isLoq: device.isLoq,
    online: 'ON',
    portLinkData: Object.keys(details.marks),
    restartPort: (port: ShownPort) => void restartPower(device, port, true, () => void session.awaitLink(port.port)),
    onMoreDetail: open,
    onKindRight: isReadOnly ? undefined : confirmKind.run,
    isSavingKind: confirmKind.isBusy,
  };
  const isChassis = slots.length > 1;
  // Managed switches (`isFep`) always have VLANs, smart ones only if the user has chosen so ("MANAGE"). If he may only
  // look, the cloud doesn't tell what was chosen.
  const hasVlans = device.isFep || vlanMode === 'MANAGE' || isReadOnly;
  // A scene other than "normal" sets the VLANs itself.
  const isSetByScene = !!scene && scene !== 'normal';
  // The page may have been opened from an alarm about a camera, whose port is then marked.
  const { IPCWarnPort } = device.item;
  const ipcWarnPort = list.filter(({ alias }) => alias && alias === IPCWarnPort).map(({ order }) => order);
  return (
    <>
      {staleReason ? (
        <LateNotice text={staleReason} action={I18n.t('components.refresh')} onAction={() => void session.refresh()} />
      ) : null}
      {device.isLoq ? <FirstSteps /> : null}
      {isChassis ? (
        <DevDetailSlotPanel {...panelProps} onPortPress={onPortPress} />
      ) : (
        <DevDetailPanel {...panelProps} onPortPress={onPortPress} />
      )}
      {chosenPort ? (
        <PortCard
          key={chosenPort.port}
          {...{ device, session }}
          port={chosenPort}
          isReadOnly={isReadOnly}
          hasVlans={hasVlans && !isSetByScene}
          onOpen={() => open(chosenPort)}
        />
      ) : null}
      <Totals device={device} state={state} />
      {isChassis ? (
        <DevDetailSlotPortList {...listProps} portList={panel.slots} />
      ) : (
        <DevDetailPortList {...listProps} ipcWarnPort={ipcWarnPort} />
      )}
      {panel.isPartial ? null : <SwitchTools {...{ device, session, state, isAdvanced }} />}
      {/* Below all else, because it is read last. */}
      <UnusualTraffic details={details} ports={list} />
      <SignsSheet isOpen={isExplaining} onClosed={() => setExplaining(false)} />
    </>
  );
}

/** `readKey`: the key of the read. `onOpen`: gets the session, which tools need. */
type Open = { device: SwitchInUse; readKey: (string | number)[]; onOpen: (session: SwitchSession) => void };

/** The ports and tools of a switch that is online. */
export function SwitchPorts({ device, readKey, onOpen }: Open) {
  const { session, query, busy } = useSwitch(device, readKey, onOpen);
  return (
    <>
      {busy ? <LateNotice tone="primary" icon="progress-clock" text={busy} /> : null}
      <Reading query={query} failure={I18n.t('devDetail.getDevInfoAbnormal')}>
        {(state) => <Ports {...{ device, session, state }} />}
      </Reading>
    </>
  );
}
