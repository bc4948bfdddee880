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
import { changeType, faultsOf, followPool, type IpRangeItem, itemsOf, newRange, withoutGateway } from './ipRanges';
import { RangeForm } from './RangeForm';
import { deleteRange, readRanges, saveRanges } from './saveRanges';

type Props = ScreenProps<'IpManageAdd'>;

/** Divides a gateway's address pool into ranges. */
export default function IpManageAdd({ route }: Props) {
  const { network, pool, fromNimbo } = route.params;
  const toNetwork = () => goBackToPage(undefined, fromNimbo === false ? 'NetInfoDetailTabsLocal' : 'NetInfoDetailTabs');
  // The page below may show a deleted range.
  const [hasDeleted, setDeleted] = useState(false);
  const leave = () => (hasDeleted ? toNetwork() : back(route));
  const [isEdited, setEdited] = useState(false);
  const onBack = useWayBack(route, isEdited, leave) ?? leave;
  useHeader({ title: I18n.t('IpManager.title'), subtitle: pool.name, onBack });
  const key = ipRangesKey(network, `${pool.vlanId}`, pool.gwIpAddr);
  const { isFetchedAfterMount, ...read } = useRead(key, () => readRanges(network, pool));
  // What an earlier visit has read may have changed since.
  const fresh = read.error || !isFetchedAfterMount ? undefined : read.data;
  const [saved, setSaved] = useState(fresh);
  if (!saved && fresh) setSaved(fresh);
  return (
    <ReadingScreen query={{ ...read, data: saved }} failure={I18n.t('IpManager.getIpSegListError')}>
      {({ data }) => (
        <Editor
          route={route}
          saved={data ?? []}
          onEdited={() => setEdited(true)}
          onDeleted={() => setDeleted(true)}
          onSaved={toNetwork}
        />
      )}
    </ReadingScreen>
  );
}

type EditorProps = Pick<Props, 'route'> & {
  saved: IpSegment[];
  onEdited: () => void;
  onDeleted: () => void;
  onSaved: () => void;
};

function Editor({ route, saved, onEdited, onDeleted, onSaved }: EditorProps) {
  const t = I18n.t;
  const { network, fromNimbo, loadData } = route.params;
  const pool = withoutGateway(route.params.pool);
  const [items, setItems] = useState(() => itemsOf(saved, pool));
  const [isFinal, setFinal] = useState(false);
  const [sentRanges] = useState<IpRangeItem[]>([]);
  const replace = (nextRange: IpRangeItem) => {
    setItems(items.map((item) => (item.key === nextRange.key ? nextRange : item)));
    onEdited();
  };
  const keys = ipRangesKey(network);

  const remove = useWrite(
    async (item: IpRangeItem) => {
      trackEvent(eventRecords.evClickIpSegDelete, {}, { network, fromNimbo });
      const { id } = item;
      if (id !== undefined) {
        const isOpen = await deleteRange(network, pool, id);
        onDeleted();
        loadData?.();
        if (isOpen) tell('common.notice', t('IpManager.limitEnded', { limit: t('IpManageDetail.limit') }));
      }
      return item;
    },
    [],
    ({ key }) => setItems((currentRanges) => currentRanges.filter((item) => item.key !== key)),
  );
  const save = useWrite(
    async () => {
      await saveRanges(network, pool, items, saved, sentRanges);
      trackEvent(eventRecords.evClickIpSegSave, { saveNum: items.length }, { network, fromNimbo });
      loadData?.();
    },
    keys,
    () => {
      toast.success(t('IpManager.saveSuccess'));
      onSaved();
    },
  );

  const add = () => {
    const item = newRange(items, pool);
    if (!item) return void toast.showCenterTips(t('IpManager.addIpSegError'));
    setFinal(false);
    setItems([item, ...items]);
    onEdited();
  };
  const choose = (item: IpRangeItem, wanted: IpSegment['type']) => {
    const next = changeType(item, wanted, items, pool);
    if (typeof next === 'string') toast.showCenterTips(next);
    else replace(next);
  };
  const confirm = () => {
    setFinal(true);
    const fault = items.flatMap((item) => Object.values(faultsOf(item, items, pool, true)).filter(Boolean))[0];
    if (fault) toast.showCenterTips(fault);
    else save.run();
  };
  const isBusy = save.isBusy || remove.isBusy;
  return (
    <Screen
      foot={
        lookOnlyNote(network) ?? [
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
        const followed = isBusy ? undefined : followPool(item, pool);
        return (
          <RangeForm
            key={item.key}
            item={item}
            faults={faultsOf(item, items, pool, isFinal)}
            disabled={isBusy}
            onChange={(change) => replace({ ...item, ...change, isEdited: true })}
            onChooseType={(wanted) => choose(item, wanted)}
            onDelete={() => remove.run(item)}
            onFollow={followed && (() => replace(followed))}
          />
        );
      })}
    </Screen>
  );
}
