import { askToConfirm } from '#/components/overlay/askToConfirm';
import { Unanswered } from '#/core/changes/ensureSuccess';
import { useWrite } from '#/core/changes/useWrite';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import type { AclStaInfo } from '#/model/clients/aclClients';
import { deleteRulesOf, getAccessCtrlInCheck } from '#/model/clients/aclDocument';
import { forMatAclRule } from '#/model/clients/aclRules';
import { aclKey } from '#/model/readKeys';
import { mayWrite } from '#/model/share/isShared';
import type { NetworkTarget } from '#/model/store/NetworkTarget';

type RulesTarget = NetworkTarget & {
  loadData?: () => void;
  from?: string;
  /** The user has renamed the client there. */
  onRenamed?: (client: AclStaInfo, name: string) => void;
};

/**
 * Returns a function that opens the page with a client's rules for Internet access (`choose`). If the page can't show
 * one of them, asks the user first whether to delete all rules of the client. If he declines, the page doesn't open.
 */
export const useOpenRules = ({ network, fromNimbo, loadData, from, onRenamed }: RulesTarget) => {
  const t = I18n.t;
  const open = (item: AclStaInfo) => {
    const editStaNameCb = onRenamed && ((name: string) => onRenamed(item, name));
    navigate('AclRuleList', { network, fromNimbo, item, loadData, from, editStaNameCb });
  };
  const deleteRules = useWrite(
    async (item: AclStaInfo) => {
      const { success, msg, isUnanswered } = await deleteRulesOf(network, item.mac, fromNimbo);
      if (isUnanswered) throw new Unanswered(msg);
      if (!success) throw new Error(t('accessControl.clearConfigFailTip', { setMsg: msg }));
      return item;
    },
    aclKey(network),
    open,
  );
  const readRules = useWrite(
    async (item: AclStaInfo) => ({
      item,
      ...(await getAccessCtrlInCheck(network, [item.mac], fromNimbo)),
      // A failed reading isn't an error here: `isValid` is true then, and the page opens and says that it failed.
      success: true,
    }),
    [],
    ({ item, isValid }) => {
      // A user who may only look can't delete them. The page shows what it can.
      const mayDelete = !fromNimbo || mayWrite(network) !== false;
      if (isValid || !mayDelete) return open(item);
      askToConfirm(t('accessControl.notCompatibleTip'), () => deleteRules.run(item));
    },
  );
  const choose = (client: AclStaInfo, areRulesRead: boolean) => {
    const { ruleList = [] } = client.guardInfo ?? {};
    const hasInvalidRule = ruleList.some((rule) => !forMatAclRule(rule).isValid);
    // The rule may have been changed since, so the rules are read again before the user is asked.
    if (areRulesRead && hasInvalidRule) readRules.run(client);
    else open(client);
  };
  return { choose, isBusy: deleteRules.isBusy || readRules.isBusy };
};
