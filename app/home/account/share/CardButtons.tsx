import { Button } from '#/components/kit/Button';
import { I18n } from '#/core/text/I18n';
import type { useDrawnCard } from './useDrawnCard';

export const cardButtons = ({ saving, sending }: ReturnType<typeof useDrawnCard>, disabled = false) => [
  <Button key="save" disabled={disabled} loading={saving.isBusy} onPress={() => saving.run()}>
    {I18n.t('scanConnectWifi.savePicture')}
  </Button>,
  <Button key="share" type="primary" disabled={disabled} loading={sending.isBusy} onPress={() => sending.run()}>
    {I18n.t('components.share')}
  </Button>,
];
