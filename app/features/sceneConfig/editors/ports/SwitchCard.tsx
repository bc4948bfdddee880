import { memo, useState } from 'react';
import { Button } from '#/components/kit/Button';
import { I18n } from '#/core/text/I18n';
import type { ScenePort } from '#/model/scene/config/SceneSwitch';
import { PortCard } from './PortCard';
import { countPorts, type SwitchRecord } from './portChoice';
import { SwitchPorts } from './SwitchPorts';

type Props = {
  device: SwitchRecord;
  itemKeyId: number;
  /** Whether its ports show at first. */
  startsOpen: boolean;
  onPress: (device: SwitchRecord, port: ScenePort) => void;
  onCopyPorts?: (from: SwitchRecord) => void;
};

/**
 * Shows a switch with its ports, of which the user chooses some. Redrawn only if they change, because there may be
 * dozens of switches.
 */
export const SwitchCard = memo(({ device, itemKeyId, startsOpen, onPress, onCopyPorts }: Props) => {
  const [isOpen, setOpen] = useState(startsOpen);
  const count = countPorts(device, itemKeyId);
  const canCopy = !!onCopyPorts && count > 0;
  return (
    <PortCard
      device={device}
      count={count}
      // The button takes the place of the arrow that would open it.
      isOpen={isOpen || canCopy}
      onFold={() => setOpen(!isOpen)}
      action={
        canCopy ? (
          <Button type="text" size="middle" onPress={() => onCopyPorts(device)}>
            {I18n.t('renderPortSelector.copyPorts')}
          </Button>
        ) : undefined
      }
      lines={['taken', 'managed']}
    >
      <SwitchPorts slots={device.loqPortsList ?? []} itemKeyId={itemKeyId} onPress={(port) => onPress(device, port)} />
    </PortCard>
  );
});
