import { type RefObject, useState } from 'react';
import type { View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import type { WechatShareMessage } from '#/components/share/shareToWechat';
import { ShareSheets } from '#/components/web/ShareSheets';
import { useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { captureView } from '#/platform/screenshot';

type Props = { name: string; introduction: RefObject<View | null> };

/** Shows a button that shares the introduction of a programme, such as cameras or television, as a picture. */
export function ShareProgram({ name, introduction }: Props) {
  const [message, setMessage] = useState<WechatShareMessage>();
  const capture = useWrite(
    () => captureView(introduction),
    [],
    (imageUrl) => setMessage({ type: 'imageResource', title: name, mediaTagName: 'email signature', imageUrl }),
  );
  const press = () => {
    trackEvent(eventRecords.evShareSceneProject);
    capture.run();
  };
  return (
    <>
      <Press onPress={press} reach={12} aria-label={I18n.t('components.share')}>
        <Iconfont name="share" size={22} color={Colors.primary5} />
      </Press>
      <ShareSheets order={message && { message }} onClosed={() => setMessage(undefined)} />
    </>
  );
}
