/*
 * Draws one notice as a card and runs the actions that the notice itself brings along. The
 * notice's functions do the work, while the card decides which of them to offer, asks for
 * confirmation where needed and keeps two from running at once. After each attempt at removal, the
 * store is told to scan again, so the card goes away through the new list and not by its own
 * doing.
 */
import { Text } from 'react-native';
import { clockNote } from '#/components/device/clockNote';
import { ask } from '#/components/overlay/ask';
import { Rows } from '#/components/screen/Rows';
import { type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { formatTimezoneTime } from '#/core/helpers/timezone';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { NoticeWords, RemoveRow, SettleRow } from './NoticeParts';
import { _getDeviceMsg, getNoticeColor, translateFenglei, translateSolutionFlag } from './registry/category';
import type { NoticeData, NoticeRecord } from './registry/NoticeRecord';

/**
 * Shows what a notice says: its title and time, the device, the problem and what to do. Pinned notices, which are
 * urgent, all have the same title.
 */
function NoticeText({ data, timezone }: { data: NoticeData; timezone?: string }) {
  const { createTime, pinned, warnTypeDesc, warnLog = '', solution, productClass } = data;
  const device = _getDeviceMsg(data);
  // A missing time stays falsy here, so no time is shown. An empty clock note is filtered out
  // below, which avoids a dangling dot.
  const time = createTime && [
    formatTimezoneTime(createTime, timezone ?? null, 'String'),
    clockNote('project', timezone),
  ];
  return (
    <NoticeWords
      title={(pinned ? I18n.t('home2.stopTip') : warnTypeDesc) ?? ''}
      time={time ? time.filter(Boolean).join(' · ') : undefined}
      color={getNoticeColor(data)}
      isUrgent={!!pinned}
    >
      {device ? <Text style={type.note}>{labelled(I18n.t('home2.ErrorDev'), device)}</Text> : null}
      {productClass ? <Text style={type.note}>{labelled(I18n.t('home2.DevType'), productClass)}</Text> : null}
      <Text style={type.text}>{labelled(translateFenglei(data), warnLog.trim())}</Text>
      {solution ? <Text style={type.text}>{solution}</Text> : null}
    </NoticeWords>
  );
}

const readAgain = () => store.dispatch(appActions.scanNotice({ force: false }));

/**
 * Takes the key of a text, not the text. Only the confirm button has a handler, so cancelling runs
 * nothing.
 */
const confirm = (message: string, onConfirm: () => void) =>
  ask({
    title: I18n.t('common.notice'),
    message: I18n.t(message),
    buttons: [
      { text: I18n.t('home2.thinkAgain'), style: 'cancel' },
      { text: I18n.t('common.confirm'), onPress: onConfirm },
    ],
  });

type Props = {
  notice: NoticeRecord;
  timezone?: string;
  /** The user may delete the network's alarms in the cloud. */
  mayDelete: boolean;
};

/**
 * Shows a notice about a network. Its first row opens the page where the problem can be solved. The others remove the
 * notice; one of them also stops all further alarms of its kind.
 */
export function NoticeCard({ notice, timezone, mayDelete }: Props) {
  const t = I18n.t;
  const { data, navigateFunc, delFuncLocal } = notice;
  // Without the right to delete, both cloud rows vanish, since they are built from `delFunc`.
  // Hiding the notice on the phone remains possible.
  const delFunc = mayDelete ? notice.delFunc : undefined;
  const openSolution = useWrite(() => navigateFunc(data), []);
  const removeNotice = useWrite(async (remove: () => Promise<unknown>) => {
    try {
      // The `await` keeps `finally` from running before the removal has ended; otherwise the scan
      // could still find the notice.
      return await remove();
    } finally {
      // Runs after a failure too, as the removal may have taken effect all the same. The error
      // still reaches `useWrite`.
      readAgain();
    }
  }, []);
  // Either action disables all rows, so a notice can't be deleted while its solution is being
  // opened.
  const isBusy = openSolution.isBusy || removeNotice.isBusy;
  // A missing handler means that the action isn't available, and the row is left out instead of
  // being disabled.
  const drawRemoveRow = (title: string, onPress: (() => void) | undefined) =>
    onPress ? <RemoveRow title={t(title)} disabled={isBusy} onPress={onPress} /> : null;
  // Runs at once, without a question, unlike the two below.
  const deleteNow = delFunc && (() => removeNotice.run(() => delFunc(data)));
  // Differs from `deleteNow` by `enable: false`, which also stops further alarms of this kind,
  // hence the question first.
  const deleteForGood =
    delFunc && (() => confirm('home2.noticeTip', () => removeNotice.run(() => delFunc(data, { enable: false }))));
  const hideOnPhone = delFuncLocal && (() => confirm('notice.delNoticeTips', () => removeNotice.run(delFuncLocal)));
  return (
    <Rows head={<NoticeText data={data} timezone={timezone} />}>
      <SettleRow
        title={translateSolutionFlag(data)}
        isOpening={openSolution.isBusy}
        disabled={isBusy}
        onPress={openSolution.run}
      />
      {drawRemoveRow('home2.deleteNow', deleteNow)}
      {drawRemoveRow('home2.deleteYes', deleteForGood)}
      {drawRemoveRow('notice.delNotice', hideOnPhone)}
    </Rows>
  );
}
