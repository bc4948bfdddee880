/*
 * Turns the fields of a port into rows, and leaves out those that would say nothing in its present
 * state. The speed needs a port that is switched on and linked, the power switch a port for which
 * `hasPower` holds. The VLAN rows all depend on `showsVlans`, and the one for permitted VLANs also
 * on a text that isn't empty.
 */
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { I18n } from '#/core/text/I18n';
import type { ShownPort } from '#/model/switch/panelRows';
import { portRateText } from '#/model/switch/portForm';
import { hasPower, isLayer3Port, isLinked, isPowerOn, isSwitchedOn, isTrunk } from '#/model/switch/portState';
import { numExTora, vlansIn } from '#/services/switch/vlanText';

/**
 * Lists the port's settings: whether it is on, power, speed and VLANs. `hasVlans`: the switch manages VLANs, and the
 * set-up of the whole network doesn't set them.
 */
export function PortSummary({ port, hasVlans }: { port: ShownPort; hasVlans: boolean }) {
  const t = I18n.t;
  const { speed, duplexModeCurrent = '', type, vlan, vlanList } = port;
  // Stays '' unless the port is a trunk, which hides the row of permitted VLANs even if `vlanList`
  // is filled.
  const permitted = isTrunk(port) ? numExTora(vlansIn(vlanList)) : '';
  // `Number` gives NaN for a missing `vlan` and 0 for an empty one, so both hide the VLAN rows.
  const showsVlans = hasVlans && !!Number(vlan) && !isLayer3Port(port);
  // Both 1 and "1" get the text for the default VLAN, while 20 gives "20". A missing `vlan` would
  // give "undefined" here, but `showsVlans` is false then.
  const vlanName = Number(vlan) === 1 ? t('switch.selAliasDefault', { selAliasEn: 1 }) : `${vlan}`;
  return (
    <Rows title={t('switch.portSettings')}>
      <Row title={t('switch.portSW')} value={t(isSwitchedOn(port) ? 'switch.hasOpen' : 'switch.hasClose')} />
      {hasPower(port) ? (
        <Row title={t('switch.poeSW')} value={t(isPowerOn(port) ? 'switch.hasOpen' : 'switch.hasClose')} />
      ) : null}
      {speed && isSwitchedOn(port) && isLinked(port) ? (
        <Row title={t('switch.speedNow')} value={portRateText({ speed, duplex: duplexModeCurrent })} />
      ) : null}
      {showsVlans ? <Row title={t('switch.vlanType')} value={type ?? t('common.unknow')} /> : null}
      {showsVlans ? (
        <Row title={t(type === 'Access' ? 'switch.accessVlan' : 'switch.nativeVlan')} value={vlanName} />
      ) : null}
      {showsVlans && permitted ? <Row title={t('switch.permitVlan')} value={permitted} /> : null}
    </Rows>
  );
}
