import { ask } from '#/components/overlay/ask';
import { useWrite } from '#/core/changes/useWrite';
import { macText } from '#/core/helpers/mac';
import { toast } from '#/core/helpers/toast';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { bind, boundIn, limitToBound, mayBind, type RangeTarget, unbind, unboundIn } from './bindings';
import { type IpAddressCell, macsIn } from './ipCells';
import { type CellEdit, idOf } from './useIpCells';

type Options = {
  where: RangeTarget;
  cells: IpAddressCell[];
  isLimitNet?: boolean;
  /** The reads to renew after a change. */
  keys: readonly string[];
  edit: CellEdit;
  onChanged?: () => void;
};

/** `isAll`: for the whole range; `mac`: the chosen one of several clients. */
type Change = { isbind: boolean; isAll?: boolean; mac?: string };

/** Binds addresses to their clients, unbinds them, and sets whether other clients are refused. */
export const useBindings = ({ where, cells, isLimitNet, keys, edit, onChanged }: Options) => {
  const t = I18n.t;
  const { network, range } = where;
  const change = useWrite(
    async (some: IpAddressCell[], { isbind, isAll = false, mac }: Change) => {
      trackEvent(eventRecords.evClickStaBindSet, { isbind, isAll }, { network, fromNimbo: true });
      const changed = isbind ? await bind(where, some, mac) : await unbind(where, some);
      const ids = new Set(changed.map(idOf));
      edit((cell) => {
        if (!ids.has(idOf(cell))) return cell;
        return { ...cell, isbinded: isbind, arpBindMac: isbind ? (mac ?? cell.mac) : '' };
      });
      onChanged?.();
      return { isbind, left: some.length - changed.length };
    },
    keys,
    ({ isbind, left }) => {
      if (left) toast.showCenterTips(t(`IpManageDetail.${isbind ? 'someChanged' : 'someStay'}`, { count: left }));
      else toast.success(t(`IpManageDetail.${isbind ? 'bindSuccess' : 'unbindSuccess'}`));
    },
  );

  /** If the address has several clients, the user chooses one. */
  const bindOne = (cell: IpAddressCell) => {
    const macs = macsIn(cell.mac);
    if (macs.length < 2) return change.run([cell], { isbind: true });
    ask({
      title: t('IpManageDetail.whose', { ip: cell.ip }),
      buttons: [
        ...macs.map((mac) => ({ text: macText(mac), onPress: () => change.run([cell], { isbind: true, mac }) })),
        { text: t('common.cancel') },
      ],
    });
  };
  /** The action that an address allows now. */
  const bindingOf = (cell: IpAddressCell) => {
    const free = () => change.run([cell], { isbind: false });
    if (cell.warnStatus === 'iparpdiff') {
      return range.type === 'STATIC' ? undefined : { label: t('IpManageShowStatus.clearBind'), onPress: free };
    }
    if (!mayBind(cell)) return undefined;
    return cell.isbinded
      ? { label: t('IpManageShowStatus.unbind'), onPress: free }
      : { label: t('IpManageShowStatus.bind'), onPress: () => bindOne(cell) };
  };

  const bindAll = () => {
    const some = unboundIn(cells);
    if (some.length) change.run(some, { isbind: true, isAll: true });
    else toast.showCenterTips(t('IpManageDetail.hasBindedAll'));
  };
  const freeAll = () => {
    const some = boundIn(cells);
    if (!some.length) return void toast.showCenterTips(t('IpManageDetail.hasUnbindALL'));
    ask({
      title: t('IpManageDetail.freeAll'),
      message: t(isLimitNet ? 'IpManageDetail.freeAllLimited' : 'IpManageDetail.freeAllText', { count: some.length }),
      buttons: [
        { text: t('common.cancel') },
        { text: t('IpManageDetail.oneKeyUnbind'), onPress: () => change.run(some, { isbind: false, isAll: true }) },
      ],
    });
  };

  const limit = useWrite(
    (enable: boolean) => limitToBound(where, enable),
    keys,
    () => toast.success(t('common.setSuccess')),
  );
  const askLimit = (enable: boolean) =>
    ask({
      title: t(enable ? 'IpManageDetail.limitOn' : 'IpManageDetail.limitOff'),
      message: t(enable ? 'IpManageDetail.limitOnText' : 'IpManageDetail.limitOffText'),
      buttons: [{ text: t('common.cancel') }, { text: t('common.confirm'), onPress: () => limit.run(enable) }],
    });

  return {
    bindingOf,
    bindAll,
    freeAll,
    askLimit,
    isBinding: change.isBusy,
    isLimiting: limit.isBusy,
    isBusy: change.isBusy || limit.isBusy,
  };
};
