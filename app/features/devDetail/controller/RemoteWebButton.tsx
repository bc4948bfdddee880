import { useEffect, useRef } from 'react';
import { Button } from '#/components/kit/Button';
import { tell } from '#/components/overlay/tell';
import { space } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import { clipboard } from '#/platform/clipboard';
import { openLink } from '#/platform/links';
import type { DevicePage } from '../common/devicePage';
import { openController } from './openController';

/** Lets the user open the web pages or copy their address. */
const offerPages = (url: string) => {
  const t = I18n.t;
  const copy = () => void clipboard.setString(url).then(() => toast.success(t('devDetail.copied')));
  tell('devDetail.webReady', t('netInfo.importantTipText'), [
    { text: t('common.cancel'), style: 'cancel' },
    { text: t('netInfo.copyLink'), onPress: copy },
    { text: t('netInfo.goNow'), onPress: () => void openLink(url) },
  ]);
};

/**
 * A button that makes a controller's own web interface reachable, which can take half a minute. Then the user chooses
 * whether to open it in the phone's browser or to copy its address, unless he has left the screen.
 */
export function RemoteWebButton({ page }: { page: DevicePage }) {
  const stopFlag = useRef({ stop: false });
  useEffect(() => {
    const newFlag = { stop: false };
    stopFlag.current = newFlag;
    return () => {
      newFlag.stop = true;
    };
  }, []);
  const { run, isBusy } = useWrite(
    () => openController(page.network, page.item.serialNumber, stopFlag.current),
    [],
    (url) => url && offerPages(url),
  );
  return (
    <Button type="primary" style={{ paddingHorizontal: space.s }} loading={isBusy} onPress={run}>
      {I18n.t('devDetail.webAccess')}
    </Button>
  );
}
