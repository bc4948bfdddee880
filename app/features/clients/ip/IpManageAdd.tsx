import { useState } from 'react';
import { Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { tell } from '#/components/overlay/tell';
import { ReadingScreen } from '#/components/screen/ReadingScreen';
import { Screen } from '#/components/screen/Screen';
import { useWayBack } from '#/components/screen/useWayBack';
import { type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { goBackToPage } from '#/core/helpers/goBack';
import { toast } from '#/core/helpers/toast';
import { back, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { ipRangesKey } from '#/model/readKeys';
import type { IpSegment } from '#/services/cloud/ipManagement';
import { changeType, followPool, type IpRangeItem, itemsOf, newRange, rangeFaultsOf, withoutGateway } from './ipRanges';
import { RangeForm } from './RangeForm';
import { deleteRange, readRanges, saveRanges } from './saveRanges';

type Props = ScreenProps<'IpManageAdd'>;

/**
 * Reads the ranges into which a gateway's address pool is divided, and shows a form for them. The form keeps the first
 * answer, so that reading again doesn't undo what the user has typed.
 */
export default function IpManageAdd({ route }: Props) {
  const { network, pool, fromNimbo } = route.params;
  const openNetworkPage = () =>
    goBackToPage(undefined, fromNimbo === false ? 'NetInfoDetailTabsLocal' : 'NetInfoDetailTabs');
  // The previous page may still show a deleted range. The user then skips it on his way back.
  const [hasDeleted, setDeleted] = useState(false);
  const leave = () => (hasDeleted ? openNetworkPage() : back(route));
  const [isEdited, setEdited] = useState(false);
  const onBack = useWayBack(route, isEdited, leave) ?? leave;
  useHeader({ title: I18n.t('IpManager.title'), subtitle: pool.name, onBack });
  const key = ipRangesKey(network, `${pool.vlanId}`, pool.gwIpAddr);
  const { isFetchedAfterMount, ...query } = useRead(key, () => readRanges(network, pool));
  // What an earlier visit has read may have changed since.
  const newestAnswer = query.error || !isFetchedAfterMount ? undefined : query.data;
  const [firstAnswer, setFirstAnswer] = useState(newestAnswer);
  if (!firstAnswer && newestAnswer) setFirstAnswer(newestAnswer);
  return (
    <ReadingScreen query={{ ...query, data: firstAnswer }} failure={I18n.t('IpManager.getIpSegListError')}>
      {({ data }) => (
        <Editor
          route={route}
          savedRanges={data ?? []}
          onEdited={() => setEdited(true)}
          onDeleted={() => setDeleted(true)}
          onSaved={openNetworkPage}
        />
      )}
    </ReadingScreen>
  );
}

type EditorProps = Pick<Props, 'route'> & {
  savedRanges: IpSegment[];
  onEdited: () => void;
  onDeleted: () => void;
  onSaved: () => void;
};

/**
 * Shows a form for the ranges into which a gateway's address pool is divided. The user can add, change and delete
 * ranges. Deleting takes effect at once, all else when he saves.
 */
function Editor({ route, savedRanges, onEdited, onDeleted, onSaved }: EditorProps) {
  const t = I18n.t;
  const { network, fromNimbo, loadData } = route.params;
  const pool = withoutGateway(route.params.pool);
  const [items, setItems] = useState(() => itemsOf(savedRanges, pool));
  /** The user has pressed "Save", so that empty fields are errors, too. */
  const [isChecked, setChecked] = useState(false);
  const [earlierSave] = useState({});
  const replace = (nextItem: IpRangeItem) => {
    setItems(items.map((item) => (item.key === nextItem.key ? nextItem : item)));
    onEdited();
  };

  /**
   * Deletes a range from the form and, if it was saved, also from the cloud. After the last range, clients that have no
   * bound address are no longer refused. If they were refused until now, a message says so.
   */
  const remove = useWrite(
    async (item: IpRangeItem) => {
      trackEvent(eventRecords.evClickIpSegDelete, {}, { network, fromNimbo });
      const { id } = item;
      if (id !== undefined) {
        const letsAllIn = await deleteRange(network, pool, id);
        onDeleted();
        loadData?.();
        if (letsAllIn) tell('common.notice', t('IpManager.limitEnded', { limit: t('IpManageDetail.limit') }));
      }
      return item;
    },
    [],
    ({ key }) => setItems((currentItems) => currentItems.filter((item) => item.key !== key)),
  );
  const save = useWrite(
    async () => {
      await saveRanges(network, pool, items, savedRanges, earlierSave);
      trackEvent(eventRecords.evClickIpSegSave, { saveNum: items.length }, { network, fromNimbo });
      loadData?.();
    },
    ipRangesKey(network),
    () => {
      toast.success(t('IpManager.saveSuccess'));
      onSaved();
    },
  );

  const add = () => {
    const item = newRange(items, pool);
    if (!item) return void toast.showCenterTips(t('IpManager.addIpSegError'));
    setChecked(false);
    setItems([item, ...items]);
    onEdited();
  };
  const chooseType = (item: IpRangeItem, type: IpSegment['type']) => {
    const result = changeType(item, type, items, pool);
    if (typeof result === 'string') toast.showCenterTips(result);
    else replace(result);
  };
  const confirm = () => {
    setChecked(true);
    const [fault] = items.flatMap((item) => Object.values(rangeFaultsOf(item, items, pool, true)).filter(Boolean));
    if (fault) toast.showCenterTips(fault);
    else save.run();
  };
  const lookOnly = lookOnlyNote(network);
  const isBusy = save.isBusy || remove.isBusy;
  return (
    <Screen
      isReadOnly={!!lookOnly}
      foot={
        lookOnly ?? [
          <Button key="add" disabled={isBusy} onPress={add}>
            {t('IpManager.addIpRange')}
          </Button>,
          <Button key="save" type="primary" loading={save.isBusy} disabled={!items.length || isBusy} onPress={confirm}>
            {t('common.save')}
          </Button>,
        ]
      }
    >
      <Text style={type.text}>
        {pool.startIp
          ? t('IpManager.poolGives', { startIp: pool.startIp, endIp: pool.endIp })
          : t('IpManager.poolGivesNone')}
      </Text>
      {items.map((item) => {
        /** The range with the addresses that the gateway gives out now, if it has others. */
        const renewedItem = isBusy ? undefined : followPool(item, pool);
        return (
          <RangeForm
            key={item.key}
            item={item}
            faults={rangeFaultsOf(item, items, pool, isChecked)}
            disabled={isBusy}
            onChange={(change) => replace({ ...item, ...change, isEdited: true })}
            onChooseType={(type) => chooseType(item, type)}
            onDelete={() => remove.run(item)}
            onFollow={renewedItem && (() => replace(renewedItem))}
          />
        );
      })}
    </Screen>
  );
}
