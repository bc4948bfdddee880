/*
 * Builds the zone list once, works out which zones are near, and leaves showing and searching to
 * the pick list. The current zone comes from the route or else from the account. A choice takes
 * one of two paths: to the opener's callback without any write, or to the cloud and then into the
 * stored login.
 */
import { useMemo } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { LoadingModal } from '#/components/overlay/LoadingModal';
import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { useWrite } from '#/core/changes/useWrite';
import { retryUntilAnswered } from '#/core/changes/writeAndVerify';
import { back, type ScreenProps } from '#/core/navigation';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { getPhoneTimeZone } from '#/platform/phone';
import { upDataeAccountInfo } from '#/services/cloud/accountInfo';
import { addToLogin } from '../shared/accountState';
import { useAccountState } from '../shared/useAccountState';
import { PickList } from './PickList';
import { phoneTimeZone, type TimeZone, zonePicks, zonesAround } from './timeZones';

/**
 * Lists the time zones, the likeliest first. A tap saves the zone for the account or, if the page was opened with
 * `setTimeZone`, only passes it back.
 */
export default function UserTimeZoneEn({ route }: ScreenProps<'UserTimeZoneEn'>) {
  const { chosen, setTimeZone } = route.params ?? {};
  const accountZone = useAccountState('nimboAuth')?.timeZone;
  useHeader({ title: I18n.t('userCenterIntl.timeZone') });
  // A zone passed by the opener wins over the account's.
  const currentZone = chosen ?? accountZone ?? '';
  const items = useMemo(zonePicks, []);
  // In Indonesia this gives the phone's zone and then all four Indonesian ones. The phone's may
  // occur twice; the pick list removes the repeat and puts the current zone first.
  const near = useMemo(() => {
    const phoneZone = phoneTimeZone(getPhoneTimeZone()).key;
    return [phoneZone, ...zonesAround([currentZone, phoneZone])];
  }, [currentZone]);

  const leave = () => back(route);
  const { run, isBusy } = useWrite(
    async (timeZone: string) => {
      // Read before the wait, so the zone is added to the login that sent it, even if another one
      // is current by then.
      const login = store.getState().app.nimboAuth?.key;
      // Sending it twice does no harm.
      await retryUntilAnswered(() => ensureSuccess(upDataeAccountInfo({ timeZone })));
      // A failed write throws before this, so the stored zone stays as it was.
      addToLogin(login, { timeZone });
    },
    [],
    leave,
  );
  // The opener gets the whole zone, the cloud only its key.
  const choose = (zone: TimeZone) => {
    if (!setTimeZone) return run(zone.key);
    setTimeZone(zone);
    leave();
  };

  return (
    <>
      <PickList items={items} near={near} chosen={currentZone} onChoose={({ zone }) => choose(zone)} />
      <LoadingModal visible={isBusy} />
    </>
  );
}
