import { ask } from '#/components/overlay/ask';
import { useWrite } from '#/core/changes/useWrite';
import { macText } from '#/core/helpers/mac';
import { toast } from '#/core/helpers/toast';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { mayWrite } from '#/model/share/isShared';
import {
  bindAddresses,
  bindableCellsOf,
  boundCellsOf,
  limitToBound,
  mayBind,
  type RangeTarget,
  unbindAddresses,
} from './bindings';
import { type IpAddressCell, macsIn } from './ipCells';
import { type CellEdit, cellIdOf } from './useIpCells';

type Options = {
  target: RangeTarget;
  cells: IpAddressCell[];
  isLimitNet?: boolean;
  /** The reads to renew after a change. */
  keys: readonly string[];
  edit: CellEdit;
  onChanged?: () => void;
};

/** `isAll`: for the whole range; `mac`: the chosen one of several clients. */
type Change = { isbind: boolean; isAll?: boolean; mac?: string };

/**
 * Returns functions that bind the IP addresses of a range to their clients, unbind them, and set whether clients
 * without a bound address are refused.
 */
export const useBindings = ({ target, cells, isLimitNet, keys, edit, onChanged }: Options) => {
  const t = I18n.t;
  const { network, range } = target;
  /**
   * Binds the chosen IP addresses to their clients or unbinds them, and says how many couldn't be changed because they
   * have another client by now.
   */
  const changeBindings = useWrite(
    async (chosenCells: IpAddressCell[], { isbind, isAll = false, mac }: Change) => {
      trackEvent(eventRecords.evClickStaBindSet, { isbind, isAll }, { network, fromNimbo: true });
      const changedCells = isbind
        ? await bindAddresses(target, chosenCells, mac)
        : await unbindAddresses(target, chosenCells);
      const changedIds = new Set(changedCells.map(cellIdOf));
      edit((cell) => {
        if (!changedIds.has(cellIdOf(cell))) return cell;
        return { ...cell, isbinded: isbind, arpBindMac: isbind ? (mac ?? cell.mac) : '' };
      });
      onChanged?.();
      return { isbind, unchangedCount: chosenCells.length - changedCells.length };
    },
    keys,
    ({ isbind, unchangedCount: count }) => {
      if (count) toast.showCenterTips(t(`IpManageDetail.${isbind ? 'someChanged' : 'someStay'}`, { count }));
      else toast.success(t(`IpManageDetail.${isbind ? 'bindSuccess' : 'unbindSuccess'}`));
    },
  );

  /** If the address has several clients, the user chooses one. */
  const bindOne = (cell: IpAddressCell) => {
    const macs = macsIn(cell.mac);
    if (macs.length < 2) return changeBindings.run([cell], { isbind: true });
    ask({
      title: t('IpManageDetail.whose', { ip: cell.ip }),
      buttons: [
        ...macs.map((mac) => ({
          text: macText(mac),
          onPress: () => changeBindings.run([cell], { isbind: true, mac }),
        })),
        { text: t('common.cancel') },
      ],
    });
  };
  /** Returns the action that an address allows now. None if the user may only look. */
  const bindingOf = (cell: IpAddressCell) => {
    if (mayWrite(network) === false) return undefined;
    const unbind = () => changeBindings.run([cell], { isbind: false });
    const isBoundToOther = cell.warnStatus === 'iparpdiff';
    if (isBoundToOther) {
      return range.type === 'STATIC' ? undefined : { label: t('IpManageShowStatus.clearBind'), onPress: unbind };
    }
    if (!mayBind(cell)) return undefined;
    return cell.isbinded
      ? { label: t('IpManageShowStatus.unbind'), onPress: unbind }
      : { label: t('IpManageShowStatus.bind'), onPress: () => bindOne(cell) };
  };

  const bindAll = () => {
    const bindableCells = bindableCellsOf(cells);
    if (bindableCells.length) changeBindings.run(bindableCells, { isbind: true, isAll: true });
    else toast.showCenterTips(t('IpManageDetail.hasBindedAll'));
  };
  /** Asks the user whether to unbind all bound addresses of the range, and does so if he confirms. */
  const unbindAll = () => {
    const boundCells = boundCellsOf(cells);
    if (!boundCells.length) return void toast.showCenterTips(t('IpManageDetail.hasUnbindALL'));
    ask({
      title: t('IpManageDetail.freeAll'),
      message: t(isLimitNet ? 'IpManageDetail.freeAllLimited' : 'IpManageDetail.freeAllText', {
        count: boundCells.length,
      }),
      buttons: [
        { text: t('common.cancel') },
        {
          text: t('IpManageDetail.oneKeyUnbind'),
          onPress: () => changeBindings.run(boundCells, { isbind: false, isAll: true }),
        },
      ],
    });
  };

  const limit = useWrite(
    (enable: boolean) => limitToBound(target, enable),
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
    unbindAll,
    askLimit,
    isBinding: changeBindings.isBusy,
    isLimiting: limit.isBusy,
    isBusy: changeBindings.isBusy || limit.isBusy,
  };
};
