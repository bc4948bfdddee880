import { askToConfirm } from '#/components/overlay/askToConfirm';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { isCalledOff } from '#/core/changes/Canceled';
import { useWrite } from '#/core/changes/useWrite';
import { getDeviceName } from '#/core/helpers/deviceInfo';
import { speedText } from '#/core/helpers/rates';
import { reasonOf } from '#/core/reasonOf';
import { I18n } from '#/core/text/I18n';
import { labelled, listed, sentences } from '#/core/text/phrases';
import { askWithRisk } from '#/features/upgrade';
import { powerText, type ShownPort } from '#/model/switch/panelRows';
import { formOf, type PortForm } from '#/model/switch/portForm';
import { portTitle } from '#/model/switch/portPlace';
import { hasPower, isLayer3Port, isLinked, isPowerOn, isSwitchedOn, isTrunk } from '#/model/switch/portState';
import { savePort } from '#/model/switch/savePort';
import { numExTora, vlansIn } from '#/services/switch/vlanText';
import type { SwitchSession } from './session';
import type { SwitchInUse } from './switchInUse';
import { openPortSettings } from './tools';

type Props = {
  device: SwitchInUse;
  session: SwitchSession;
  port: ShownPort;
  isReadOnly: boolean;
  /** The switch manages VLANs, and no scene sets them. */
  hasVlans: boolean;
  onOpen: () => void;
};

/**
 * Rows for the port that the user has pressed on the picture of a switch: its state, the connected device and its VLAN.
 * He can turn the port and its power on and off there, unless he may only look. `onOpen`: opens the port's page.
 */
export function PortCard({ device, session, port, isReadOnly, hasVlans, onOpen }: Props) {
  const t = I18n.t;
  const { LinkName, speed, description, powerUsed } = port;
  const portName = portTitle(port);
  /** Saves a change at the port, shows it at once, and then has the page read the switch again. */
  const save = async (change: Partial<PortForm>) => {
    const form = formOf(port);
    await savePort(device, port, form, { ...form, ...change }).catch((error) => {
      // The user may have chosen another port meanwhile.
      throw isCalledOff(error) ? error : new Error(sentences(portName, reasonOf(error)));
    });
    session.amend(port.port, {
      ...(change.enable !== undefined && { enable: `${change.enable}` }),
      ...(change.poe !== undefined && { poeAdminStatus: change.poe ? 'On' : 'Off' }),
    });
    // Shows no message: it would move the page, and another switch under the user's finger.
    void session.refresh('sent', 1000);
  };
  // While one port is being changed, the user can choose another one and change that.
  const nameOf = (setting: string) => ({ name: `${setting} ${device.item.serialNumber} ${port.port}` });
  const powerWrite = useWrite(save, [], undefined, nameOf('port power'));
  const portWrite = useWrite(save, [], undefined, nameOf('port'));
  // On site (not `fromNimbo`), smart switches (`isLoq`) can only restart the power.
  const canSetPower = hasPower(port) && !isReadOnly && !(device.isLoq && !device.fromNimbo);
  const isPowered = isPowerOn(port);
  const isOn = isSwitchedOn(port);

  /** Turns the port's power on, or off once the user has agreed to the risk. */
  const switchPower = () => {
    if (!isPowered) return powerWrite.run({ poe: true });
    void askWithRisk(device.network, (risk) =>
      askToConfirm(sentences(t('devDetail.closePoeCauseDisconn'), risk), () => powerWrite.run({ poe: false }), {
        title: portName,
      }),
    );
  };
  /** Turns the port on, or off. If a device is linked, the user has to confirm that. */
  const switchPort = () =>
    askToConfirm(isOn && isLinked(port) ? t('switch.portOffTip') : undefined, () => portWrite.run({ enable: !isOn }), {
      title: t('netInfo.switchOffWifi', { name: portName }),
      act: t('netInfo.switchOff'),
    });

  const { linkDevArray: linkedDevices = [], type, vlan, vlanList, aggregate_port: group } = port;
  const permittedVlans = isTrunk(port) && numExTora(vlansIn(vlanList));
  const isVlanShown = hasVlans && !!Number(vlan) && !isLayer3Port(port);
  // The ports of a group are set together, on another page.
  const canEditVlan = !isReadOnly && !(Number(group) > 0);
  const watts = hasPower(port) && powerUsed ? `PoE ${powerText(powerUsed)}` : '';
  return (
    <Rows title={portName}>
      <Row
        title={description || t('devDetail.portDetails')}
        note={listed([LinkName ?? '', isLinked(port) ? speedText(speed) : '', watts].filter(Boolean))}
        onPress={onOpen}
      />
      {/* Stays if nothing is linked: the switches below would move when the port's power goes off. */}
      <Row title={t('switch.connDev')} value={listed(linkedDevices.map(getDeviceName)) || '–'} />
      {isVlanShown ? (
        <Row
          title="VLAN"
          note={permittedVlans && labelled(t('switch.permitVlan'), permittedVlans)}
          value={[type, vlan].filter(Boolean).join(' · ')}
          onPress={canEditVlan ? () => void openPortSettings(device, session, port) : undefined}
        />
      ) : null}
      {canSetPower ? (
        <SwitchRow title="PoE" value={isPowered} loading={powerWrite.isBusy} onChange={switchPower} />
      ) : null}
      {isReadOnly || port.uplink ? null : (
        <SwitchRow title={t('switch.portSW')} value={isOn} loading={portWrite.isBusy} onChange={switchPort} />
      )}
    </Rows>
  );
}
