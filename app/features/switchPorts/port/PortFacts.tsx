import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { I18n, numberText, withUnit } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import { useRead } from '#/core/useRead';
import { powerText, type ShownPort } from '#/model/switch/panelRows';
import { hasPower } from '#/model/switch/portState';
import { callInTenant } from '#/services/cloud/tenants';
import { portMsg } from '#/services/switch/cloud/ports';
import type { SwitchInUse } from './shownPort';

const NONE = '--';

/** Returns in words whether the port supplies power, or '' if that isn't known. */
const powerStateOf = ({ poeStatus, poeAdminStatus }: ShownPort): string => {
  if (poeStatus === 'Off' && poeAdminStatus === 'On') return I18n.t('switch.notPower');
  const words = { On: 'common.on', Off: 'common.off', Erroneous: 'common.abnormal', Unsupport: 'common.notSupport' };
  return poeStatus ? I18n.t(words[poeStatus]) : '';
};

/** Returns a number of packets as a text: "31,108,320". */
const packetsText = (packets?: number | string) =>
  Number(packets) ? numberText(Number(packets).toLocaleString('en')) : NONE;

const rateText = (text?: string) => (text && text !== NONE ? withUnit(text, 'Mbps') : NONE);

type Props = { device: SwitchInUse; port: ShownPort };

/** Shows what the port sends, receives and supplies now. "--" stands for what isn't known. */
export function PortFacts({ device: { network, item, fromNimbo }, port }: Props) {
  const t = I18n.t;
  const { data } = useRead(['portPackets', item.serialNumber, port.alias, `${fromNimbo}`], async () => {
    const reply = fromNimbo ? await callInTenant(network, () => portMsg(item.serialNumber, port.alias)) : undefined;
    return { packets: reply?.success ? reply.data : undefined };
  });
  // On site (not `fromNimbo`), `port` has the numbers of packets already, in spite of the fields' names.
  const [sent, received] = fromNimbo
    ? [data?.packets?.totalOutputPkts, data?.packets?.totalInputPkts]
    : [port.totalOutputBytes, port.totalInputBytes];
  const power = powerStateOf(port);
  return (
    <Rows title={t('switch.portNow')}>
      <Row title={t('switch.sent')} value={rateText(port.outBits)} />
      <Row title={t('switch.received')} value={rateText(port.inBits)} />
      <Row title={t('switch.packetsSent')} value={packetsText(sent)} />
      <Row title={t('switch.packetsReceived')} value={packetsText(received)} />
      {power ? (
        <Row
          title="PoE"
          value={hasPower(port) && port.powerUsed ? listed([power, powerText(port.powerUsed)]) : power}
        />
      ) : null}
    </Rows>
  );
}
