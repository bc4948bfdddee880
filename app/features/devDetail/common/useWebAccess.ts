import { useEffect, useState } from 'react';
import { ask } from '#/components/overlay/ask';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { navigate } from '#/core/navigation';
import { isOf } from '#/core/productTypes';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { demandWriting } from '#/model/share/demandWriting';
import { clipboard } from '#/platform/clipboard';
import { pageTunnel } from '#/services/cloud/pageTunnel';
import { openHttpsTunnel } from '#/services/cloud/webTunnels';
import type { DevicePage } from './devicePage';

/** Whether the device's own web pages can be opened through the cloud. */
export const hasWebPages = ({ productType }: DeviceRecord) =>
  !isOf(productType, 'SWITCH') && !isOf(productType, 'kumaAp');

/** The device's web pages, reached through a tunnel. */
type WebPages = { url: string; tunnelId: string; webPwd?: string };

/** Returns the page to open. On enterprise devices it is the start page, where the user signs in himself. */
const firstPage = ({ productType }: DeviceRecord, { url, tunnelId, webPwd }: WebPages): WebPages => {
  if (isOf(productType, 'kumaGateway') || productType === 'AC') return { url, tunnelId };
  const path = productType === 'PEQ' ? '/#/access/signin' : '/cgi-bin/luci/';
  return { url: url.replace(/\/$/, '') + path, tunnelId, webPwd };
};

/**
 * Returns a function that opens a tunnel through the cloud to the web pages that a device has itself. Then the user can
 * open them in the app, or copy their address. If he does neither, the tunnel is closed, at the latest with the
 * device's page.
 */
export const useWebAccess = ({ network, item, fromNimbo }: DevicePage) => {
  const t = I18n.t;
  const [tunnel] = useState(() => pageTunnel(network));
  useEffect(() => tunnel.close, [tunnel]);

  const { run, isBusy } = useWrite(
    async () => {
      // The pages open with the administrator signed in.
      await demandWriting(network);
      trackEvent(eventRecords.ClickOpenKestro, undefined, { fromNimbo, item, network });
      const pages = await tunnel.open(async (stopFlag) => {
        const { data } = await openHttpsTunnel(item.serialNumber, stopFlag, network);
        if (!data) throw new Error(t('netInfo.createTunnelFail'));
        return data;
      });
      if (pages) trackEvent(eventRecords.ClickOpenKestroSuccess, undefined, { fromNimbo, item, network });
      return pages;
    },
    [],
    (pages) => {
      if (!pages) return;
      const page = firstPage(item, pages);
      const copy = () => {
        tunnel.handOver();
        void clipboard.setString(page.url).then(() => toast.success(t('devDetail.copied')));
      };
      const open = () => {
        tunnel.handOver();
        navigate('DeviceWeb', { network, item, ...page });
      };
      ask({
        title: t('devDetail.webReady'),
        message: t('netInfo.importantTipText'),
        buttons: [
          { text: t('common.cancel'), style: 'cancel', onPress: tunnel.close },
          { text: t('netInfo.copyLink'), onPress: copy },
          { text: t('netInfo.goNow'), onPress: open },
        ],
      });
    },
  );
  return { open: run, isBusy };
};
