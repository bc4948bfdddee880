import { ask } from '#/components/overlay/ask';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { I18n } from '#/core/text/I18n';
import { useWrite } from '#/core/useWrite';
import { type ShownPort, setPowerDw } from '#/model/switch/panelRows';
import { switchPort } from './portActions';
import type { SwitchSession } from './session';
import type { SwitchInUse } from './switchInUse';

type Props = { device: SwitchInUse; session: SwitchSession; port: ShownPort; isReadOnly: boolean; onOpen: () => void };

/** The port that was pressed on the panel. Through the cloud it and its power can be switched right here. */
export function PortCard({ device, session, port, isReadOnly, onOpen }: Props) {
  const t = I18n.t;
  const { order, LinkName, speed, status, description, enable, poeStatus, poeAdminStatus, powerUsed } = port;
  const { isBusy, run } = useWrite(async (change: Parameters<typeof switchPort>[2]) => {
    await switchPort(device, port, change);
    void session.refresh('', 1000);
  }, []);
  const hasPower = !!poeStatus && poeStatus !== 'Unsupport';
  const isPowered = poeAdminStatus === 'On';
  const isOn = enable !== 'false';
  const maySwitch = device.fromNimbo && !isReadOnly;

  const turnOff = (message: string, change: Parameters<typeof run>[0]) =>
    ask({
      title: t('common.notice'),
      message,
      buttons: [
        { text: t('common.cancel'), style: 'cancel' },
        { text: t('common.confirm'), onPress: () => run(change) },
      ],
    });
  const switchPower = () =>
    isPowered ? turnOff(t('devDetail.closePoeCauseDisconn'), { poeAdminStatus: 'Off' }) : run({ poeAdminStatus: 'On' });
  const switchIt = () =>
    isOn && status === 'Up'
      ? turnOff(t('switch.portOffTip'), { enable: 'false' })
      : run({ enable: isOn ? 'false' : 'true' });

  const watts = hasPower && powerUsed ? `PoE ${setPowerDw(powerUsed)} W` : '';
  return (
    <Rows title={t('switch.portIs4', { orderEn: order })}>
      <Row
        title={description || t('devDetail.portDetails')}
        note={[LinkName, status === 'Up' && speed, watts].filter(Boolean).join(', ')}
        onPress={onOpen}
      />
      {maySwitch && hasPower ? (
        <SwitchRow title="PoE" value={isPowered} loading={isBusy} onChange={switchPower} />
      ) : null}
      {maySwitch && port.uplink !== true ? (
        <SwitchRow title={t('switch.portSW')} value={isOn} loading={isBusy} onChange={switchIt} />
      ) : null}
    </Rows>
  );
}
