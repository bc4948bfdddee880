/*
 * Shows two pickers that open when an event arrives on the app's bus, one for address pools and
 * one for Internet lines. What the event carried is kept as state, fills the list, and is cleared
 * on closing. A chosen pool leads to the page where it is edited, while a chosen line goes back to
 * the bus as another event.
 */
import { useEffect, useState } from 'react';
import { ListPickerModal } from '#/components/overlay/ListPickerModal';
import { appEvents } from '#/core/events';
import { toast } from '#/core/helpers/toast';
import { navigateByName } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { updateApplyStatus } from './programs';

type Pools = { poolNameList: string[]; poolList: { name: string }[]; showIpRangeBox: boolean };
/** `selectWanInfo`: the line that is shown now. */
type Lines = { wanList: { alias: string }[]; selectWanInfo?: { alias?: string } };

/** The last thing that was said under that name while the page is open. */
const useHeard = <T,>(name: string) => {
  const [heard, setHeard] = useState<T>();
  // The listener's own remove serves as the cleanup, so nothing is heard after the page has closed
  // or the name has changed.
  useEffect(() => appEvents.addListener<T>(name, setHeard).remove, [name]);
  return [heard, () => setHeard(undefined)] as const;
};

/** What the network's scene programmes ask the user: which address pool they mean, and which Internet line. */
export function SceneChoices({ network }: { network: NetworkRecord }) {
  const [pools, closePools] = useHeard<Pools>('triggerIpRangeList');
  const [lines, closeLines] = useHeard<Lines>('triggerWanPortList');
  const openPool = (name: string) => {
    // The picker lists poolNameList, but the record comes from poolList. A name that is missing
    // there gets a message and opens no page.
    const pool = pools?.poolList.find((one) => one.name === name);
    const params = { pool, network, loadData: () => updateApplyStatus() };
    // navigateByName tells by its result whether it could open the page, and if it couldn't, the
    // user is told.
    if (!pool) toast.showCenterTips(I18n.t('IpManager.noDhcpPool'), 2000);
    else if (!navigateByName('IpManageAdd', params)) toast.showCenterTips(I18n.t('NetInfoDetail.noModule'), 1000);
  };
  const names = lines?.wanList.map(({ alias }) => alias) ?? [];
  return (
    <>
      <ListPickerModal
        isOpen={!!pools?.showIpRangeBox}
        modalTitle={I18n.t('NetInfoDetail.choosePool')}
        dataList={pools?.poolNameList ?? []}
        onCloseModal={(confirmed, choice) => {
          // Clearing comes first and does no harm to openPool, which still sees the pools of the
          // render in which the picker was open.
          closePools();
          if (confirmed) openPool(choice?.selectChannel ?? '');
        }}
      />
      <ListPickerModal
        isOpen={!!lines}
        modalTitle={I18n.t('NetInfoDetail.chooseLine')}
        initItem={lines?.selectWanInfo?.alias}
        dataList={names}
        onCloseModal={(confirmed, choice) => {
          closeLines();
          // The line is passed on by its alias. Closing without confirming emits nothing.
          if (confirmed) appEvents.emit('triggerSendSelectWanPort', { selectWan: choice?.selectChannel });
        }}
      />
    </>
  );
}
