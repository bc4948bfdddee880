import { useState } from 'react';
import { InputDialog } from '#/components/overlay/InputDialog';
import { overlays } from '#/core/overlays';
import { I18n } from '#/core/text/I18n';

const MAX_MBPS = 1000;

/** Returns what is wrong with a limit, or '' if it is valid. */
export const bandwidthFault = (text: string): string => {
  const typed = text.trim();
  if (!typed) return 'NetInfoDetail.bandwidthTip1';
  if (!/^-?\d+$/.test(typed)) return 'NetInfoDetail.bandwidthTip2';
  return Number(typed) < 0 || Number(typed) > MAX_MBPS ? 'NetInfoDetail.bandwidthTip3' : '';
};

type Props = { bandwidth?: number; onConfirm: (bandwidth: number) => void };

function Question({ bandwidth, onConfirm, close }: Props & { close: () => void }) {
  const [fault, setFault] = useState('');
  const confirm = (text: string) => {
    const wrong = bandwidthFault(text);
    setFault(wrong);
    if (wrong) return;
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
  overlays.show({ kind: 'element', render: (close) => <Question {...question} close={close} /> });
};
