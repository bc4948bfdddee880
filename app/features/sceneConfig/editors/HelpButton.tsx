import { useState } from 'react';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { SceneQuestionModal } from './SceneQuestionModal';

type Props = { network: NetworkRecord; topic: string; modalHeight?: number };

/** Draws a question mark. A press opens an explanation of the topic, such as flow control. */
export function HelpButton({ network, topic, modalHeight }: Props) {
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <Press reach={10} aria-label={I18n.t('components.help')} onPress={() => setOpen(true)}>
        <Iconfont name="yiwen" color={Colors.text3} />
      </Press>
      <SceneQuestionModal
        network={network}
        questionModal={isOpen ? topic : ''}
        modalHeight={modalHeight}
        onClosed={() => setOpen(false)}
      />
    </>
  );
}
