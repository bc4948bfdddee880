import { DeviceRow } from '#/components/device/DeviceRow';
import { Button } from '#/components/kit/Button';
import { Switch } from '#/components/kit/Switch';
import { Rows } from '#/components/screen/Rows';
import { I18n } from '#/core/text/I18n';
import { isEligible, type LoopSwitch } from './loops';
import type { useLoopSwitches } from './useLoopSwitches';

type Props = Pick<ReturnType<typeof useLoopSwitches>, 'switches' | 'set' | 'retry' | 'isBusy' | 'lookOnly'>;

const noteOf = (one: LoopSwitch) => {
  if (!one.isOnline) return undefined;
  return one.canGuard ? one.errorMsg : I18n.t('NetDevLoopSwitch.versionNeedUpgrade');
};

export const LoopRows = ({ switches, set, retry, isBusy, lookOnly }: Props) => (
  <Rows>
    {switches.map((one) => (
      <DeviceRow
        key={one.serialNumber}
        device={one.device}
        notes={[one.device.productClass, noteOf(one)]}
        control={
          one.isUnread ? (
            <Button size="middle" disabled={isBusy} onPress={() => retry(one)}>
              {I18n.t('NetDevLoopSwitch.retrieve')}
            </Button>
          ) : isEligible(one) ? (
            <Switch value={one.enable} disabled={isBusy || !!lookOnly} onChange={(enable) => set([one], enable)} />
          ) : undefined
        }
      />
    ))}
  </Rows>
);
