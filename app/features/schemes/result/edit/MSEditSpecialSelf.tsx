import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { askToConfirm } from '#/components/overlay/askToConfirm';
import { Screen } from '#/components/screen/Screen';
import { useWayBack } from '#/components/screen/useWayBack';
import { toast } from '#/core/helpers/toast';
import { back, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { I18n } from '#/core/text/I18n';
import { track } from '../../making/track';
import { isSame } from '../quoteChanges';
import { OwnItemCard } from './OwnItemCard';
import { blankItem, firstRefusal, itemOf, type OwnItem, rowOf } from './ownItems';

/**
 * A page where the user adds rows of his own to a quote, such as cables, work or a rack, or changes the row `itemData`.
 * `refresh` gets the rows.
 */
export default function MSEditSpecialSelf({ route }: ScreenProps<'MSEditSpecialSelf'>) {
  const { itemData, refresh } = route.params;
  const [before] = useState<OwnItem[]>(() => [itemData ? itemOf(itemData) : blankItem(0)]);
  const [items, setItems] = useState(before);
  const [isChecked, setChecked] = useState(false);
  useHeader({ title: I18n.t('common.personalSection'), onBack: useWayBack(route, !isSame(items, before)) });

  const changeItem = (changedItem: OwnItem) =>
    setItems((current) => current.map((item) => (item.key === changedItem.key ? changedItem : item)));
  const remove = ({ key }: OwnItem) =>
    askToConfirm(I18n.t('common.sureToDelete'), () =>
      setItems((current) => current.filter((item) => item.key !== key)),
    );
  const onSave = () => {
    setChecked(true);
    const refusal = firstRefusal(items);
    if (refusal) return toast.showCenterTips(refusal);
    track(eventRecords.evMSAddFirstSelfdefOption);
    refresh(items.map((item) => rowOf(item, itemData)));
    back(route);
  };
  return (
    <Screen
      foot={
        <Button type="primary" onPress={onSave}>
          {I18n.t('common.save')}
        </Button>
      }
    >
      {items.map((item) => (
        <OwnItemCard
          key={item.key}
          item={item}
          isChecked={isChecked}
          onChange={changeItem}
          onRemove={itemData ? undefined : () => remove(item)}
        />
      ))}
      {itemData ? null : (
        <Button type="text" onPress={() => setItems([...items, blankItem((items.at(-1)?.key ?? -1) + 1)])}>
          {I18n.t('common.continueAdd')}
        </Button>
      )}
    </Screen>
  );
}
