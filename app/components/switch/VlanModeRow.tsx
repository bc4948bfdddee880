import { useWrite } from '#/core/changes/useWrite';
import { commonDelay } from '#/core/helpers/time';
import { toast } from '#/core/helpers/toast';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { switchVlansKey } from '#/model/readKeys';
import { setVlanMode, type VlanManagement } from '#/model/switch/vlans';
import type { VlanMode } from '#/services/switch/cloud/vlans';
import { ask } from '../overlay/ask';
import { Notice } from '../screen/Notice';
import { Rows } from '../screen/Rows';
import { SwitchRow } from '../screen/SwitchRow';
import { _getVlanMode, refreshSwitch, type SwitchScreenParams } from './switchPage';

const MODE_CHANGE_MS = 5000;

type Props = {
  device: SwitchScreenParams & { getVlanMode?: () => unknown };
  mode: VlanManagement;
  onChanged?: (mode: VlanManagement) => void;
};

/**
 * A row in which the user lets a smart switch (`isLoq`) manage VLANs, or makes it plug and play again. He has to
 * confirm it. Other switches have no such row. If the switch can only be read, there is a notice instead.
 */
export function VlanModeRow({ device, mode, onChanged }: Props) {
  const t = I18n.t;
  const { network, item, fromNimbo, isLoq, isFep, productType } = device;
  /**
   * Sets the mode, through the cloud (`fromNimbo`) or on site. On site, the switch may get another address by this, and
   * then doesn't confirm the change. So its page finds it again, and the mode is read: an old one means failure.
   */
  const change = useWrite(
    async (newMode: VlanMode) => {
      const motion = t('switch.swMngModeToggle');
      trackEvent(eventRecords.evSetLoq, { motion }, { network, fromNimbo, item, isLoq, isFep, productType });
      const isConfirmed = await setVlanMode(device, newMode);
      await commonDelay(MODE_CHANGE_MS);
      await (fromNimbo ? device.getVlanMode?.() : refreshSwitch());
      const current = isConfirmed ? newMode : await _getVlanMode(device);
      if (current && current !== newMode) throw new Error(t('switch.swModeFail'));
      return current;
    },
    switchVlansKey(item),
    (current) => {
      if (!current) return;
      toast.showCenterTips(t(current === 'MANAGE' ? 'switch.swModeSus' : 'switch.swFoolSus'));
      onChanged?.(current);
    },
    { name: `VLAN mode ${item.serialNumber}` },
  );
  const isManaged = mode === 'MANAGE';
  const confirm = () =>
    ask({
      title: t(isManaged ? 'switch.askFool' : 'switch.askManage'),
      message: isManaged ? t('switch.sureFoolMode') : `${t('switch.foolTip1')}\n\n${t('switch.wifisNeedVlan')}`,
      buttons: [
        { text: t('common.cancel') },
        { text: t('common.confirm'), onPress: () => change.run(isManaged ? 'FOOL' : 'MANAGE') },
      ],
    });
  if (mode === 'onlyRead') return <Notice text={t('switch.vlanReadOnly')} />;
  if (!isLoq) return null;
  return (
    <Rows note={isManaged ? undefined : t('switch.vlanFoolTip')}>
      <SwitchRow title={t('switch.manageVlans')} value={isManaged} loading={change.isBusy} onChange={confirm} />
    </Rows>
  );
}
