import { Button } from '#/components/kit/Button';
import { I18n } from '#/core/text/I18n';
import type { useDrawnCard } from './useDrawnCard';

/** Returns the buttons that save a card as a picture, and that send it. */
export const renderCardButtons = ({ saving, sending }: ReturnType<typeof useDrawnCard>, disabled = false) => [
  <Button key="save" disabled={disabled} loading={saving.isBusy} onPress={() => saving.run()}>
    {I18n.t('scanConnectWifi.savePicture')}
  </Button>,
  <Button key="share" type="primary" disabled={disabled} loading={sending.isBusy} onPress={() => sending.run()}>
    {I18n.t('components.share')}
  </Button>,
];
