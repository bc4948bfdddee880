import { type ReactNode, useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { askToSave } from '#/components/overlay/askToConfirm';
import { Screen } from '#/components/screen/Screen';
import { useWayBack } from '#/components/screen/useWayBack';
import { CompareTwoObj } from '#/core/helpers/data';
import { toast } from '#/core/helpers/toast';
import { back } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { checkItemParams } from '#/model/scene/config/checkItems';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import type { PortMarks } from '../ports/portChoice';
import type { ItemParams } from '../routes';
import { SceneQuestionModal } from '../SceneQuestionModal';
import { limitQuestionFor } from '../sharedLimit';
import { EditNotices } from './EditNotices';

type Props = {
  route: { key: string; params: ItemParams };
  item: SceneBusinessItem;
  /** Which item has which port. */
  marks?: PortMarks;
  title: string;
  canDelete: boolean;
  options: Parameters<typeof checkItemParams>[2];
  /** What is wrong, apart from the item itself. */
  fault?: string;
  /** Returns true if the user has to answer something before the item can be saved. */
  asksFirst?: () => boolean;
  /** Returns what the user has to agree to before the item is saved. `oldBusiness`: the item as the network has it. */
  riskOf?: (item: SceneBusinessItem, oldBusiness?: SceneBusinessItem) => string | undefined;
  onSave: () => void;
  /** The key of the explanation that the header offers. */
  help?: string;
  /** Shows the explanation at once. */
  isHelpOpen?: boolean;
  children: ReactNode;
};

/**
 * Draws the page around the form for a Wi-Fi or wired network, with buttons to save and to delete it. Refuses to save
 * what conflicts with the other networks, and asks the user first if saving has a risk.
 */
export function EditorScreen({ route, item, marks, title, canDelete, options, asksFirst, onSave, ...page }: Props) {
  const t = I18n.t;
  const { fault, riskOf, help = '', isHelpOpen = false, children } = page;
  const { network, before: oldBusiness, allItemList, isEdit, onPressDelete, onlyRead } = route.params;
  const [isExplained, setExplained] = useState(isHelpOpen);
  const form = { item, marks };
  const [formBefore] = useState(form);
  const close = () => back(route);
  useHeader({
    title,
    subtitle: network.networkName,
    onBack: useWayBack(route, !onlyRead && !CompareTwoObj(form, formBefore)),
    right: [
      ...(help ? [{ label: t('components.help'), icon: 'yiwen', onPress: () => setExplained(true) }] : []),
      ...(isEdit && canDelete && onPressDelete
        ? [{ label: t('common.delete'), icon: 'shanchu', onPress: () => onPressDelete({ goBack: close }) }]
        : []),
    ],
  });
  const save = () => {
    const otherBusinesses = allItemList.filter(({ key }) => key !== item.key);
    // If it shares its VLAN in the network already, it may go on doing so.
    const canSameVlan = oldBusiness?.vlan === item.vlan;
    const findProblem = (ignoresAddresses: boolean) => {
      const rules = { ...options, canSameVlan, oldBusiness, ignoresAddresses };
      const { success, msg } = checkItemParams(item, otherBusinesses, rules);
      return success ? fault : msg;
    };
    // The form has a question, such as about new addresses. The user answers it, then saves again.
    if (!findProblem(true) && asksFirst?.()) return;
    const problem = findProblem(false);
    if (problem) return toast.showCenterTips(problem);
    const risks = [riskOf?.(item, oldBusiness), limitQuestionFor(item, oldBusiness, allItemList)];
    askToSave(risks.filter(Boolean).join('\n'), () => {
      onSave();
      close();
    });
  };
  return (
    <Screen
      foot={
        onlyRead ? undefined : (
          <Button type="primary" onPress={save}>
            {t('pageSceneWirelessItem.saveSetting')}
          </Button>
        )
      }
    >
      {children}
      <EditNotices params={route.params} item={item} />
      <SceneQuestionModal
        network={network}
        questionModal={isExplained ? help : ''}
        onClosed={() => setExplained(false)}
      />
    </Screen>
  );
}
