import { ask } from '#/components/overlay/ask';
import { Reading } from '#/components/screen/Reading';
import { Rows } from '#/components/screen/Rows';
import { Skeleton } from '#/components/screen/Skeleton';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { sameMac } from '#/core/helpers/mac';
import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import { useFilters, useIsOwn } from '#/features/clients';
import type { StaInfo } from '#/model/clients/getStaInfoList';
import { filterFor } from '#/model/clients/staFilter';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { isLookOnly } from '../../shared/LookOnly';
import { useBlock } from './useBlock';

type Props = { network: NetworkRecord; client: StaInfo; name: string };

/**
 * Shows a switch that is on while the client is blocked from the home's Wi-Fi. If the user confirms, a press blocks the
 * client or lets it in again. The switch can't be used if the Wi-Fi only admits listed clients.
 */
export function BlockSwitch({ network, client, name }: Props) {
  const t = I18n.t;
  const { mac } = client;
  const isOwn = useIsOwn(network);
  const filters = useFilters(network, true);
  const { run, isBusy } = useBlock(network, (isBlocked) =>
    toast.success(t(isBlocked ? 'homeDeviceInfo.addOk' : 'homeDeviceInfo.removeOk')),
  );
  const blockText = isOwn(client) ? 'netInfo.blockOwnText' : 'terminal.addToBlackListTips';
  const askToChange = (isBlocked: boolean) =>
    ask({
      title: t(isBlocked ? 'homeDeviceInfo.blockTitle' : 'homeDeviceInfo.letInTitle', { name }),
      message: t(isBlocked ? blockText : 'homeDeviceInfo.removeBlack'),
      buttons: [
        { text: t('common.cancel'), style: 'cancel' },
        {
          text: t(isBlocked ? 'homeDeviceInfo.block' : 'homeDeviceInfo.letIn'),
          style: isBlocked ? 'danger' : undefined,
          onPress: () => run([{ mac, name }], isBlocked),
        },
      ],
    });
  return (
    <Reading query={filters} failure={t('blackList.notRead')} loading={<Skeleton kind="rows" rows={1} />}>
      {(allFilters) => {
        const { type, macList } = filterFor(allFilters);
        const isOnlyListed = type === 'allow';
        return (
          <Rows note={isOnlyListed ? t('blackList.onlyListed') : undefined}>
            <SwitchRow
              icon="account-cancel"
              title={t('homeDeviceInfo.addBlack')}
              value={!isOnlyListed && macList.some((otherClient) => sameMac(otherClient.mac, mac))}
              disabled={isOnlyListed || isLookOnly(network)}
              loading={isBusy}
              onChange={askToChange}
            />
          </Rows>
        );
      }}
    </Reading>
  );
}
