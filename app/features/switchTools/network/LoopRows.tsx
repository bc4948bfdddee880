import { DeviceRow } from '#/components/device/DeviceRow';
import { Button } from '#/components/kit/Button';
import { Switch } from '#/components/kit/Switch';
import { Rows } from '#/components/screen/Rows';
import { I18n } from '#/core/text/I18n';
import { isEligible, type LoopSwitch } from './loops';
import type { useLoopSwitches } from './useLoopSwitches';

type Props = Pick<ReturnType<typeof useLoopSwitches>, 'switches' | 'set' | 'retry' | 'isBusy' | 'lookOnly'>;

/** Returns what is said below a switch in the list: that its firmware is too old, or its last error. */
const noteOf = ({ isOnline, canGuard, errorMsg }: LoopSwitch) => {
  if (!isOnline) return undefined;
  return canGuard ? errorMsg : I18n.t('NetDevLoopSwitch.versionNeedUpgrade');
};

/**
 * Lists the switches of a network, each with a control that turns its loop prevention on and off. `lookOnly`: set if
 * the user may only look.
 */
export const LoopRows = ({ switches, set, retry, isBusy, lookOnly }: Props) => {
  /**
   * Returns what stands beside a switch in the list: a control that turns its loop prevention on and off, or a button
   * that reads the switch again if that failed. Returns undefined if the switch can't be set.
   */
  const controlFor = (loopSwitch: LoopSwitch) => {
    if (loopSwitch.isUnread)
      return (
        <Button size="middle" disabled={isBusy} onPress={() => retry(loopSwitch)}>
          {I18n.t('NetDevLoopSwitch.retrieve')}
        </Button>
      );
    if (!isEligible(loopSwitch)) return undefined;
    return (
      <Switch
        value={loopSwitch.enable}
        disabled={isBusy || !!lookOnly}
        onChange={(enable) => set([loopSwitch], enable)}
      />
    );
  };
  return (
    <Rows>
      {switches.map((loopSwitch) => (
        <DeviceRow
          key={loopSwitch.serialNumber}
          device={loopSwitch.device}
          notes={[loopSwitch.device.productClass, noteOf(loopSwitch)]}
          control={controlFor(loopSwitch)}
        />
      ))}
    </Rows>
  );
};
