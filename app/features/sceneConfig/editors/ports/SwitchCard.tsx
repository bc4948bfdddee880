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
  /** Whether its ports show from the beginning. */
  startsOpen: boolean;
  onPress: (device: SwitchRecord, port: ScenePort) => void;
  onCopyPorts?: (from: SwitchRecord) => void;
};

/** One switch with its ports. It is drawn anew only when they change: there may be dozens beside it. */
export const SwitchCard = memo(({ device, itemKeyId, startsOpen, onPress, onCopyPorts }: Props) => {
  const [isOpen, setOpen] = useState(startsOpen);
  const count = countPorts(device, itemKeyId);
  const canCopy = !!onCopyPorts && count > 0;
  return (
    <PortCard
      device={device}
      count={count}
      // The button stands where it would be opened.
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
