import { useEffect, useRef } from 'react';
import { ask } from '#/components/overlay/ask';
import { Toast } from '#/components/overlay/Toast';
import { navigate } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { useWrite } from '#/core/useWrite';
import { clipboard } from '#/platform/clipboard';
import { isWebAddress } from '#/services/cloud/cloudAddress';
import { callInTenant } from '#/services/cloud/tenants';
import { getKUMAWebTunnel } from '#/services/cloud/tunnels';
import { openHttpsTunnel } from '#/services/cloud/webTunnels';
import type { DevicePage } from './devicePage';

/** A device's own web pages, reached through the cloud. */
export const useWebAccess = ({ network, item, fromNimbo }: DevicePage) => {
  const t = I18n.t;
  const stopFlag = useRef({ stop: false });
  useEffect(() => {
    stopFlag.current = { stop: false };
    return () => {
      stopFlag.current.stop = true;
    };
  }, []);

  const { run, isBusy } = useWrite(
    async () => {
      trackEvent(eventRecords.ClickOpenKestro, undefined, { fromNimbo, item, network });
      const { code, data } = await openHttpsTunnel(item.serialNumber, stopFlag.current, network);
      // The user has left.
      if (stopFlag.current.stop) return undefined;
      const page = code && data ? await callInTenant(network, () => getKUMAWebTunnel(data.tunnelId)) : undefined;
      const url = page?.data?.domainUrl;
      if (!data || !isWebAddress(url)) throw new Error(t('netInfo.createTunnelFail'));
      trackEvent(eventRecords.ClickOpenKestroSuccess, undefined, { fromNimbo, item, network });
      return { url, tunnelId: data.tunnelId, webPwd: data.webPwd };
    },
    [],
    (opened) => {
      if (!opened) return;
      const { url } = opened;
      ask({
        title: t('devDetail.webReady'),
        message: t('netInfo.importantTipText'),
        buttons: [
          {
            text: t('netInfo.copyLink'),
            style: 'cancel',
            onPress: () => void clipboard.setString(url).then(() => Toast.success(t('devDetail.copied'))),
          },
          { text: t('netInfo.goNow'), onPress: () => navigate('DeviceWeb', { network, item, ...opened }) },
        ],
      });
    },
  );
  return { open: run, isBusy };
};
