import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { belongsToNone, type ConflictDevice } from '#/model/conflict/ConflictDevice';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkIdOf } from '#/services/device/deviceNetwork';
import { groupIdOf, type NoticeRecord } from '../registry/NoticeRecord';
import { expireCurrentNotices, foundAt } from '../registry/networkNotices';

const CONFLICT_WARN_TYPE = 1000088;

type FoundDevices = { moduleName: string; devices: ConflictDevice[]; isPyk?: true };

/**
 * Returns notices about the devices that were found near a network: one about new devices, which could join it, and one
 * about devices of other networks. `moduleName`: the source of the notices. `isPyk`: the devices are wireless bridges.
 */
export const conflictNotices = (
  network: NetworkRecord,
  { moduleName, devices, isPyk }: FoundDevices,
): NoticeRecord[] => {
  /**
   * Returns a notice about these devices in a list, or an empty list if there are none. `title` and `content`: the
   * keys of its texts.
   */
  const noticeAbout = (conflictList: ConflictDevice[], title: string, content: string): NoticeRecord[] => {
    const data = {
      warnType: CONFLICT_WARN_TYPE,
      warnLevel: 'MAJOR',
      fenglei: 'notice' as const,
      createTime: foundAt(),
      fromNimbo: false,
      pinned: !!isPyk,
      groupId: groupIdOf(network),
      devList: conflictList,
      warnTypeDesc: I18n.t(title),
      warnLog: I18n.t(content, { length: conflictList.length }),
      solution: I18n.t('notice.conflictNoticeSolution'),
    };
    const navigateFunc = async () => {
      navigate('ConflictList', { network, conflictList, fromNimbo: false, isPyk });
      expireCurrentNotices(moduleName);
    };
    return conflictList.length ? [{ data, navigateFunc }] : [];
  };
  const ownNetworkId = networkIdOf(network);
  // Without the network's id, its own devices can't be told apart, nor others added.
  if (!ownNetworkId) return [];
  const newDevices = devices.filter(({ networkId }) => belongsToNone(networkId));
  const foreignDevices = devices.filter(
    ({ networkId }) => !belongsToNone(networkId) && `${networkId}` !== ownNetworkId,
  );
  const areSeveral = !isPyk && foreignDevices.length > 1;
  return [
    ...noticeAbout(newDevices, 'notice.conflictNoticeNewTitle', 'notice.conflictNoticeNewContent'),
    ...noticeAbout(
      foreignDevices,
      'notice.conflictNoticeTitle',
      areSeveral ? 'notice.conflictNoticeContentMulti' : 'notice.conflictNoticeContent',
    ),
  ];
};
