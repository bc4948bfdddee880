import { useEffect, useState } from 'react';
import { ask } from '#/components/overlay/ask';
import { toast } from '#/core/helpers/toast';
import { navigate } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { useWrite } from '#/core/useWrite';
import { demandWriting } from '#/model/share/demandWriting';
import { clipboard } from '#/platform/clipboard';
import { pageTunnel } from '#/services/cloud/pageTunnel';
import { openHttpsTunnel } from '#/services/cloud/webTunnels';
import type { DevicePage } from './devicePage';

/** A device's own web pages, reached through the cloud. */
export const useWebAccess = ({ network, item, fromNimbo }: DevicePage) => {
  const t = I18n.t;
  const [tunnel] = useState(() => pageTunnel(network));
  useEffect(() => tunnel.close, [tunnel]);

  const { run, isBusy } = useWrite(
    async () => {
      // Their administrator is signed in there.
      await demandWriting(network);
      trackEvent(eventRecords.ClickOpenKestro, undefined, { fromNimbo, item, network });
      const opened = await tunnel.open(async (stopFlag) => {
        const { data } = await openHttpsTunnel(item.serialNumber, stopFlag, network);
        if (!data) throw new Error(t('netInfo.createTunnelFail'));
        return data;
      });
      if (opened) trackEvent(eventRecords.ClickOpenKestroSuccess, undefined, { fromNimbo, item, network });
      return opened;
    },
    [],
    (opened) => {
      if (!opened) return;
      const { url } = opened;
      const copy = () => {
        tunnel.handOver();
        void clipboard.setString(url).then(() => toast.success(t('devDetail.copied')));
      };
      const go = () => {
        tunnel.handOver();
        navigate('DeviceWeb', { network, item, ...opened });
      };
      ask({
        title: t('devDetail.webReady'),
        message: t('netInfo.importantTipText'),
        buttons: [
          { text: t('netInfo.copyLink'), style: 'cancel', onPress: copy },
          { text: t('netInfo.goNow'), onPress: go },
        ],
      });
    },
  );
  return { open: run, isBusy };
};
