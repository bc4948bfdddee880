/*
 * Shows the user's saved quotes page by page and runs what he chooses for one of them. A press on
 * a row or on an entry of the action sheet starts one of four writes by the quote's id; opening
 * and editing then navigate with the loaded quote, while copying and deleting end with a toast.
 * Two pieces of state hold the row being managed and the row being shared, and they also decide
 * whether the sheet or the share dialog is visible.
 */
import { type ReactElement, useRef, useState } from 'react';
import { ActionListSheet } from '#/components/overlay/ActionListSheet';
import { ask } from '#/components/overlay/ask';
import { LoadingModal } from '#/components/overlay/LoadingModal';
import { tell } from '#/components/overlay/tell';
import { Empty } from '#/components/screen/Empty';
import { LongRows } from '#/components/screen/LongRows';
import { PagesEnd } from '#/components/screen/PagesEnd';
import { Reading } from '#/components/screen/Reading';
import { Screen } from '#/components/screen/Screen';
import { StaleNotice } from '#/components/screen/StaleNotice';
import type { ChangeProgress } from '#/core/changes/runSteps';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { navigate } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { I18n } from '#/core/text/I18n';
import { nameOf, SavedRow } from './SavedRow';
import { ShareQuote } from './ShareQuote';
import { copyQuote, deleteQuote, openScheme } from './savedSchemes';
import { schemeEdition } from './schemeEdition';
import type { SchemeListEntry } from './schemeRecords';
import { schemeText } from './schemeTexts';
import { track } from './track';
import { schemesKey, useSavedSchemes } from './useSavedSchemes';

const words = (key: string) => I18n.t(`makeSchemes.${key}`);

/**
 * Lists the user's saved quotes. He can open, share, edit, copy and delete them. `top`: the tabs above the list.
 * `onNew` begins a new quote.
 */
export function SavedTab({ top, onNew }: { top: ReactElement; onNew: () => void }) {
  const pages = useSavedSchemes();
  // The row itself says whether the sheet is open: setting it shows the sheet, and `onClosed` sets
  // it back to undefined. `sharedQuote` works the same way for `ShareQuote`.
  const [managedQuote, setManagedQuote] = useState<SchemeListEntry>();
  const [sharedQuote, setSharedQuote] = useState<SchemeListEntry>();

  // Opening and editing load the same quote but continue on different screens, so each has its own
  // write. They change nothing in the list and therefore pass no keys, whereas copying and
  // deleting pass `schemesKey()`.
  const open = useWrite(openScheme, [], (result) => {
    track(eventRecords.evMSSchemeContent);
    navigate('MSResult', { result });
  });
  const edit = useWrite(openScheme, [], (result) => navigate('MSEdit', { result, key: 'MakeSchemes' }));
  // One object for as long as the component is mounted. `copyQuote` hands it to `runSteps`, so a
  // second try after a missing answer can look for the copy before asking for another. A new
  // object on each render would lose that.
  const progress = useRef<ChangeProgress>({}).current;
  const copy = useWrite(copyQuote, schemesKey(), () => toast.success(schemeText('copied')));
  const remove = useWrite(deleteQuote, schemesKey(), () => toast.success(schemeText('deleted')));
  const isOpening = open.isBusy || edit.isBusy;

  const { data, error, isRefetching, isFetchNextPageError, refetch, readOn } = pages;
  const refresh = () => void refetch();
  // True while no page has arrived as well as for an empty list, so `Reading` gets the query
  // itself and not just the rows. Hooks must stay above this return, because React needs the same
  // ones on each render.
  if (!data?.length) {
    return (
      <Screen top={top} refreshing={isRefetching} onRefresh={refresh}>
        <Reading query={pages} failure={words('listNotRead')}>
          {() => (
            <Empty
              icon="clipboard-list"
              title={words('noneTitle')}
              text={words('noneText')}
              action={words('newTab')}
              onAction={onNew}
            />
          )}
        </Reading>
      </Screen>
    );
  }
  /** Deletes a quote once the user has confirmed it. */
  const askToDelete = (row: SchemeListEntry) =>
    ask({
      title: schemeText('confirmDelete', { manageSchemeName: nameOf(row) }),
      message: words('deleteNote'),
      buttons: [
        { text: I18n.t('common.cancel'), style: 'cancel' },
        {
          text: I18n.t('common.delete'),
          style: 'danger',
          // Tracked only here, so a deletion that the user cancels isn't counted.
          onPress: () => {
            track(eventRecords.evDeleteScheme);
            remove.run(row.schemeId);
          },
        },
      ],
    });
  /** Returns what the user can do with a saved quote: edit, copy and delete it. */
  const actionsFor = (row: SchemeListEntry) => [
    {
      act: 'edit',
      actName: I18n.t('common.edit'),
      actFunc: () => {
        track(eventRecords.evEditScheme);
        edit.run(row.schemeId);
      },
    },
    {
      act: 'copy',
      actName: words('copy'),
      actFunc: () => {
        track(eventRecords.evCopyScheme);
        // Unlike the other writes, this one takes `progress` before the id.
        copy.run(progress, row.schemeId);
      },
    },
    {
      act: 'delete',
      actName: I18n.t('common.delete'),
      actFunc: () => askToDelete(row),
    },
  ];
  // The press is tracked before the address is checked, so it counts even if nothing can be
  // shared. A row whose `shareUrl` is missing or empty gets a notice, and `sharedQuote` stays
  // unset.
  const onShare = (row: SchemeListEntry) => {
    track(eventRecords.evPressShareShemeBtn);
    if (row.shareUrl) setSharedQuote(row);
    else tell('common.notice', words('cannotShareSolution'));
  };
  // The screen doesn't scroll, as `LongRows` does so itself and must notice when its end is
  // reached. If a refresh fails, the old rows stay under a notice; a failed next page is left out
  // of that notice, and `PagesEnd` gets `pages` for the end of the list.
  return (
    <Screen top={top} scroll={false}>
      <LongRows
        data={data}
        renderRow={(row) => (
          <SavedRow
            row={row}
            onOpen={() => open.run(row.schemeId)}
            onShare={schemeEdition().sharesFromList ? () => onShare(row) : undefined}
            onManage={() => {
              // Sends the stored name, not `nameOf(row)`, so the translated text for unnamed
              // quotes doesn't get into the records.
              track(eventRecords.evManageScheme, row.projectName ?? '');
              setManagedQuote(row);
            }}
          />
        )}
        keyExtractor={({ schemeId }) => `${schemeId}`}
        refreshing={isRefetching}
        onRefresh={refresh}
        onEndReached={readOn}
        ListHeaderComponent={error && !isFetchNextPageError ? <StaleNotice error={error} onRetry={refresh} /> : null}
        ListFooterComponent={<PagesEnd pages={pages} />}
      />
      <ActionListSheet
        visible={!!managedQuote}
        actList={managedQuote ? actionsFor(managedQuote) : []}
        onClosed={() => setManagedQuote(undefined)}
      />
      <ShareQuote row={sharedQuote} onClosed={() => setSharedQuote(undefined)} />
      <LoadingModal visible={isOpening} txt={words('opening')} />
      <LoadingModal visible={copy.isBusy || remove.isBusy} />
    </Screen>
  );
}
