/*
 * Draws one of two messages about an application, with a way to refresh it. Just "End" counts as
 * approved; any other state, a missing one included, is shown as under review. The parent reads
 * the state and does the refresh.
 */
import { useSelector } from 'react-redux';
import { Empty } from '#/components/screen/Empty';
import { IconTile } from '#/components/screen/IconTile';
import { Screen } from '#/components/screen/Screen';
import type { StoreState } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';

/** Shows that an application for the partner programme is approved (`state` is "End") or still under review. */
export function ApplicationState({ state, onRefresh }: { state?: string; onRefresh: () => void }) {
  const t = I18n.t;
  // The account is named in the text for an application under review. It is empty if the store
  // holds no sign-in.
  const account = useSelector(({ app }: StoreState) => app.nimboAuth?.account ?? '');
  return (
    <Screen onRefresh={onRefresh}>
      {state === 'End' ? (
        <Empty
          picture={<IconTile name="chenggong" tone="success" size={88} round />}
          title={t('Partner.congradtulations')}
          text={`${t('Partner.authText')}\n${t('Partner.authWebsite')}`}
        />
      ) : (
        <Empty
          picture={<IconTile name="clock" tone="warning" size={88} round />}
          title={t('Partner.checking')}
          text={t('Partner.checkingText1', { account })}
        />
      )}
    </Screen>
  );
}
