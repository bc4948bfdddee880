import { useState } from 'react';
import { ListPickerModal } from '#/components/overlay/ListPickerModal';
import { appEvents } from '#/core/events';
import { toast } from '#/core/helpers/toast';
import { navigateByName } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { sceneProgramKeyList } from '#/model/scene/sceneTables';
import type { DetailWidgetProps } from '../widgets/DetailWidgetProps';
import { openProgram } from './programs';
import { useCardEvent } from './useCardEvent';

type Pools = { poolNameList: string[]; poolList: { name: string }[]; showIpRangeBox: boolean };
/** `selectWanInfo`: the line that is shown now. */
type Lines = { wanList: { alias: string }[]; selectWanInfo?: { alias?: string } };

/** Returns the last event of that name, and a function that forgets it. */
const useLastEvent = <T,>(name: string) => {
  const [lastEvent, setLastEvent] = useState<T>();
  useCardEvent<T>(name, setLastEvent);
  return [lastEvent, () => setLastEvent(undefined)] as const;
};

/** Opens the addresses of a pool. Saving them marks the programme as in use. */
export const openPool = (target: DetailWidgetProps, pool: object | undefined) => {
  const params = {
    ...target,
    pool,
    loadData: () => openProgram(target.network, sceneProgramKeyList.ipManager.key),
  };
  if (!pool) toast.showCenterTips(I18n.t('IpManager.noDhcpPool'), 2000);
  else navigateByName('IpManageAdd', params);
};

/**
 * Lets the user choose an address pool or an Internet connection when a card of the page asks for that. The pool is
 * opened; the card gets the name of the connection.
 */
export function SceneChoices(target: DetailWidgetProps) {
  const [pools, closePools] = useLastEvent<Pools>('triggerIpRangeList');
  const [lines, closeLines] = useLastEvent<Lines>('triggerWanPortList');
  const names = lines?.wanList.map(({ alias }) => alias) ?? [];
  return (
    <>
      <ListPickerModal
        isOpen={!!pools?.showIpRangeBox}
        modalTitle={I18n.t('NetInfoDetail.choosePool')}
        initItem={pools?.poolNameList[0]}
        dataList={pools?.poolNameList ?? []}
        onCloseModal={(isConfirmed, choice) => {
          closePools();
          if (!isConfirmed) return;
          openPool(
            target,
            pools?.poolList.find(({ name }) => name === choice?.selectChannel),
          );
        }}
      />
      <ListPickerModal
        isOpen={!!lines}
        modalTitle={I18n.t('NetInfoDetail.chooseLine')}
        initItem={lines?.selectWanInfo?.alias}
        dataList={names}
        onCloseModal={(isConfirmed, choice) => {
          closeLines();
          if (isConfirmed) appEvents.emit('triggerSendSelectWanPort', { selectWan: choice?.selectChannel });
        }}
      />
    </>
  );
}
