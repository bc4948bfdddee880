import { DeviceRow } from '#/components/device/DeviceRow';
import { Button } from '#/components/kit/Button';
import { Switch } from '#/components/kit/Switch';
import { Rows } from '#/components/screen/Rows';
import { I18n } from '#/core/text/I18n';
import { isEligible, type LoopSwitch } from './loops';
import type { useLoopSwitches } from './useLoopSwitches';

type Props = Pick<ReturnType<typeof useLoopSwitches>, 'switches' | 'set' | 'retry' | 'isBusy' | 'lookOnly'>;

const noteOf = (device: LoopSwitch) => {
  if (!device.isOnline) return undefined;
  return device.canGuard ? device.errorMsg : I18n.t('NetDevLoopSwitch.versionNeedUpgrade');
};

export const LoopRows = ({ switches, set, retry, isBusy, lookOnly }: Props) => (
  <Rows>
    {switches.map((device) => (
      <DeviceRow
        key={device.serialNumber}
        device={device.device}
        notes={[device.device.productClass, noteOf(device)]}
        control={
          device.isUnread ? (
            <Button size="middle" disabled={isBusy} onPress={() => retry(device)}>
              {I18n.t('NetDevLoopSwitch.retrieve')}
            </Button>
          ) : isEligible(device) ? (
            <Switch
              value={device.enable}
              disabled={isBusy || !!lookOnly}
              onChange={(enable) => set([device], enable)}
            />
          ) : undefined
        }
      />
    ))}
  </Rows>
);
