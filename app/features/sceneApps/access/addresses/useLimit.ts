import { useState } from 'react';
import { ask } from '#/components/overlay/ask';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { limitToBound } from '#/features/clients';
import { gatewaySnOf } from '#/model/devices/gatewaySnOf';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/**
 * Lets the user cut off all clients without a bound address from the Internet, or let them in again. `change` asks him
 * first, and `sheet` holds the properties of the sheet that asks before cutting off. `queryKey`: the key of what is
 * read again afterwards.
 */
export const useLimit = (network: NetworkRecord, fromNimbo: boolean, queryKey: readonly string[]) => {
  const t = I18n.t;
  const [isAsking, setAsking] = useState(false);
  const trackChoice = (choice: { isLimitNet: boolean; isConfirm: boolean }) =>
    trackEvent(eventRecords.evClickLimitStaNet, choice, { network, fromNimbo });
  const setLimit = useWrite(
    async (enable: boolean) => {
      trackChoice({ isLimitNet: enable, isConfirm: true });
      await limitToBound({ network, pool: { sn: gatewaySnOf(network) } }, enable);
    },
    queryKey,
    () => toast.success(t('common.setSuccess')),
    { name: `limit ${network.lnid}` },
  );
  const change = (enable: boolean) => {
    trackChoice({ isLimitNet: enable, isConfirm: false });
    if (enable) return setAsking(true);
    ask({
      title: t('IpManageDetail.limitOff'),
      message: t('IpManageDetail.limitOffText'),
      buttons: [{ text: t('common.cancel') }, { text: t('common.confirm'), onPress: () => setLimit.run(false) }],
    });
  };
  const sheet = { isOpen: isAsking, onClosed: () => setAsking(false), onConfirm: () => setLimit.run(true) };
  return { change, sheet, isBusy: setLimit.isBusy };
};
