import { useState } from 'react';
import { InputDialog } from '#/components/overlay/InputDialog';
import { overlays } from '#/core/overlays';
import { I18n } from '#/core/text/I18n';

const MAX_MBPS = 1000;

/** Returns the key of a text that says what is wrong with a limit, or '' if it is valid. */
export const bandwidthFault = (text: string): string => {
  const limit = text.trim();
  if (!limit) return 'NetInfoDetail.bandwidthTip1';
  if (!/^-?\d+$/.test(limit)) return 'NetInfoDetail.bandwidthTip2';
  return Number(limit) < 0 || Number(limit) > MAX_MBPS ? 'NetInfoDetail.bandwidthTip3' : '';
};

type Props = { bandwidth?: number; onConfirm: (bandwidth: number) => void };

/** Asks for the speed above which the cloud warns of much traffic. The dialog stays open until the entry is valid. */
function BandwidthQuestion({ bandwidth, onConfirm, close }: Props & { close: () => void }) {
  const [fault, setFault] = useState('');
  const confirm = (text: string) => {
    const newFault = bandwidthFault(text);
    setFault(newFault);
    if (newFault) return;
    close();
    onConfirm(Number(text));
  };
  return (
    <InputDialog
      title={I18n.t('NetInfoDetail.setBandwidth')}
      // The peak of a fast line may be no valid limit.
      defaultValue={bandwidth && bandwidth <= MAX_MBPS ? `${bandwidth}` : ''}
      placeholder={I18n.t('NetInfoDetail.setBandwidthAlarm')}
      keyboardType="number-pad"
      tips={I18n.t('NetInfoDetail.setBandwidthHelp')}
      errorTxt={fault && I18n.t(fault)}
      onChange={() => setFault('')}
      onCancel={close}
      onConfirm={confirm}
    />
  );
}

/** Asks from how many Mbps the cloud warns, until the limit is valid. */
export const askBandwidth = (question: Props) => {
  overlays.show({
    kind: 'element',
    isDialog: true,
    render: (close) => <BandwidthQuestion {...question} close={close} />,
  });
};
